import { isRecord, textOf } from 'bolm-ui/fields';
import type { ScreenStatus } from '@/lib/records/screen';
import { hasText, type TextKey } from '@/lib/texts/translate';

export interface ScreenState {
  /** `closed` is final; `reconnecting` waits for the next attempt. */
  conn: 'connecting' | 'open' | 'reconnecting' | 'closed';
  /** Whether the screen has sent its `hello` message. */
  ready: boolean;
  running: boolean;
  /** Whether the agent's own environment, the workshop, can run a screen. */
  available: boolean;
  width: number;
  height: number;
  canControl: boolean;
  controller: 'agent' | 'user';
  controllerUser: string | null;
  /** This person's id, as the screen knows it. */
  you: string | null;
  /** An error code, or a text from the service. */
  error: string | null;
}

export const SCREEN_INITIAL_STATE: ScreenState = {
  conn: 'connecting',
  ready: false,
  running: false,
  available: true,
  width: 1440,
  height: 900,
  canControl: false,
  controller: 'agent',
  controllerUser: null,
  you: null,
  error: null,
};

export const screenStateOf = (status: ScreenStatus): ScreenState => ({
  ...SCREEN_INITIAL_STATE,
  running: status.running,
  width: status.width || SCREEN_INITIAL_STATE.width,
  height: status.height || SCREEN_INITIAL_STATE.height,
  canControl: status.can_control,
});

const above0 = (value: unknown, usual: number) => (typeof value === 'number' && value > 0 ? value : usual);

/** Applies a message from the screen to the state. Unknown messages are ignored. */
export function screenReducer(state: ScreenState, message: unknown): ScreenState {
  if (!isRecord(message)) return state;
  const control = {
    controller: message.controller === 'user' ? ('user' as const) : ('agent' as const),
    controllerUser: textOf(message.controller_user) || null,
  };
  switch (message.type) {
    case 'hello':
      return {
        ...control,
        conn: 'open',
        ready: true,
        running: Boolean(message.running),
        available: message.available !== false,
        width: above0(message.width, state.width),
        height: above0(message.height, state.height),
        canControl: Boolean(message.can_control),
        you: textOf(message.you) || state.you,
        error: null,
      };
    case 'control':
      return { ...state, ...control, running: true, error: null };
    case 'stopped':
      return { ...state, running: false, controller: 'agent', controllerUser: null };
    case 'error':
      return { ...state, error: textOf(message.error) || null };
    default:
      return state;
  }
}

export const hasScreenControl = ({ controller, controllerUser, you }: ScreenState): boolean =>
  controller === 'user' && you !== null && controllerUser === you;

export type ScreenPhase =
  'reconnecting' | 'connecting' | 'unavailable' | 'stopped' | 'me' | 'other' | 'agent';

export function screenPhase(state: ScreenState): ScreenPhase {
  if (state.conn === 'reconnecting' || state.conn === 'closed') return 'reconnecting';
  if (!state.ready) return 'connecting';
  if (!state.available) return 'unavailable';
  if (!state.running) return 'stopped';
  if (state.controller === 'agent') return 'agent';
  return hasScreenControl(state) ? 'me' : 'other';
}

/** Returns the key of the text for an error code; null if the error is a text itself. */
export function screenErrorKey(error: string): TextKey | null {
  const key = `screen.error.${error}`;
  return hasText(key) ? key : null;
}
