/** The poses that the mascot's style sheet knows. */
type Pose =
  'idle' | 'sleep' | 'wake' | 'think' | 'work' | 'listen' | 'talk' | 'success' | 'fail' | 'wait' | 'mention';

/**
 * The states that callers may name. They differ from the poses in places: `error` is shown as
 * `fail`, and `sleeping` as `sleep`.
 */
export type CritterState =
  | 'idle'
  | 'sleeping'
  | 'wake'
  | 'thinking'
  | 'working'
  | 'listening'
  | 'talking'
  | 'success'
  | 'error'
  | 'waiting'
  | 'mention';

/**
 * The `Record` type makes a new state fail the type check until it has a pose here.
 */
const POSES: Record<CritterState, Pose> = {
  idle: 'idle',
  sleeping: 'sleep',
  wake: 'wake',
  thinking: 'think',
  working: 'work',
  listening: 'listen',
  talking: 'talk',
  success: 'success',
  error: 'fail',
  waiting: 'wait',
  mention: 'mention',
};

/**
 * The cast only satisfies the type check. Null or an unknown name such as `busy` finds no entry
 * and falls back to `idle`.
 */
export const poseOf = (state: string | null): Pose => POSES[state as CritterState] ?? 'idle';
