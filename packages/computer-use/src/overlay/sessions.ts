import type { CapsuleMode } from '@shared/capsule/shape';
import type { CapsuleStep } from '@shared/capsule/step';

/** How long a finished agent stays in the capsule. */
const LINGER_MS = 4000;
const STOPPED_LINGER_MS = 2500;
/** After this time without a step, an agent leaves the capsule, unless its status says that it is busy. */
export const QUIET_MS = 3 * 60_000;
export const STALE_MS = 15 * 60_000;

/** One agent at work on this computer; every time is in ms since 1970. */
export interface CapsuleSession {
  agentId: string;
  name: string;
  runIds: string[];
  startedAt: number;
  /** When the agent's row appeared. If its next task starts before the row has disappeared, it keeps the row. */
  cameAt: number;
  /** The time of the latest step or other activity. */
  lastAt: number;
  steps: number;
  step: CapsuleStep;
  /** When the agent's row disappears; null while the agent is at work. */
  endsAt: number | null;
  /** The person has clicked Stop, and there is no response yet. */
  stopping: boolean;
  stoppedAt: number | null;
  stopError: string | null;
}

/** An immutable state. The functions below return the same object if nothing has changed. */
export interface CapsuleState {
  /** The agent with the latest step comes first. */
  sessions: readonly CapsuleSession[];
  mode: CapsuleMode;
  listOpen: boolean;
}

interface StepReport {
  agentId: string;
  name: string;
  runId: string | null;
  step: CapsuleStep;
  /** False if this doesn't add to the number of steps, as when an action runs after its approval. */
  count?: boolean;
}

/** Whether an agent's status says that it works or waits. */
type Busy = (agentId: string) => boolean;

export const EMPTY_STATE: CapsuleState = { sessions: [], mode: 'expanded', listOpen: false };

export const isLive = ({ endsAt }: CapsuleSession): boolean => endsAt === null;

/** Adds a step to the agent's session. If that has ended, a new one starts. */
export function noteStep(state: CapsuleState, report: StepReport, now: number): CapsuleState {
  const { agentId, name, runId, step, count = true } = report;
  const found = state.sessions.find((session) => session.agentId === agentId);
  const old = found && isLive(found) ? found : null;
  const runIds = old?.runIds ?? [];
  const session: CapsuleSession = {
    agentId,
    startedAt: now,
    cameAt: found?.cameAt ?? now,
    endsAt: null,
    stopping: false,
    stoppedAt: null,
    stopError: null,
    ...old,
    name: name || old?.name || '…',
    runIds: runId && !runIds.includes(runId) ? [...runIds, runId] : runIds,
    lastAt: now,
    steps: (old?.steps ?? 0) + (count ? 1 : 0),
    step: reduced(step),
  };
  return { ...state, sessions: [session, ...state.sessions.filter((other) => other.agentId !== agentId)] };
}

const reduced = ({ kind, target, keys }: CapsuleStep): CapsuleStep => ({
  kind,
  ...(target && { target }),
  ...(keys?.length && { keys }),
});

/** Ends an agent's session when its run has ended. A run that the session doesn't know took place elsewhere. */
export function endRun(state: CapsuleState, agentId: string, runId: string | null, now: number) {
  return changeSession(state, agentId, (session) => {
    const elsewhere = runId && session.runIds.length > 0 && !session.runIds.includes(runId);
    if (!isLive(session) || elsewhere) return session;
    return { ...session, endsAt: now + LINGER_MS, stopping: false };
  });
}

export const markStopping = (state: CapsuleState, agentId: string): CapsuleState =>
  changeSession(state, agentId, (session) => ({ ...session, stopping: true, stopError: null }));

export function markStopResult(
  state: CapsuleState,
  agentId: string,
  ok: boolean,
  error: string | null,
  now: number,
): CapsuleState {
  return changeSession(state, agentId, (session) => {
    if (!ok) return { ...session, stopping: false, stopError: error || 'error' };
    const endsAt = Math.min(session.endsAt ?? Number.POSITIVE_INFINITY, now + STOPPED_LINGER_MS);
    return { ...session, stopping: false, stopError: null, stoppedAt: now, endsAt };
  });
}

/** Updates the time of an agent's latest activity without adding a step. */
export const touch = (state: CapsuleState, agentId: string, now: number): CapsuleState =>
  changeSession(state, agentId, (session) => ({ ...session, lastAt: now }));

/** Removes a question that no longer needs an answer. Until its next step, the agent is simply shown as at work. */
export const endQuestion = (state: CapsuleState, agentId: string, question: CapsuleStep): CapsuleState =>
  changeSession(state, agentId, (session) =>
    session.step === question ? { ...session, step: { kind: 'other' } } : session,
  );

/** Keeps the rows of finished agents as long as another agent is at work, so that its Stop doesn't move. */
export function keepPlaces(state: CapsuleState, now: number): CapsuleState {
  const { sessions } = state;
  if (sessions.every(isLive) || !sessions.some(isLive)) return state;
  const kept = ({ endsAt }: CapsuleSession) => endsAt && Math.max(endsAt, now + LINGER_MS);
  return { ...state, sessions: sessions.map((session) => ({ ...session, endsAt: kept(session) })) };
}

/** Removes sessions whose time is up. With the last one, the capsule's size and list are reset too. */
export function prune(state: CapsuleState, now: number, busy: Busy = () => false): CapsuleState {
  const sessions = state.sessions.filter(({ agentId, endsAt, lastAt }) => {
    if (endsAt !== null) return now < endsAt;
    const quiet = now - lastAt;
    return quiet < STALE_MS && (quiet < QUIET_MS || busy(agentId));
  });
  if (sessions.length === state.sessions.length) return state;
  return sessions.length > 0 ? { ...state, sessions } : { ...EMPTY_STATE };
}

/** Returns the next time at which `prune` could remove a session, unless an agent's status changes before. */
export function nextChangeAt({ sessions }: CapsuleState, busy: Busy = () => false): number | null {
  const times = sessions.map(
    ({ agentId, endsAt, lastAt }) => endsAt ?? lastAt + (busy(agentId) ? STALE_MS : QUIET_MS),
  );
  return times.length > 0 ? Math.min(...times) : null;
}

function changeSession(
  state: CapsuleState,
  agentId: string,
  change: (session: CapsuleSession) => CapsuleSession,
): CapsuleState {
  const sessions = state.sessions.map((session) => (session.agentId === agentId ? change(session) : session));
  return sessions.some((session, index) => session !== state.sessions[index])
    ? { ...state, sessions }
    : state;
}
