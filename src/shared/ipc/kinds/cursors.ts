import type { Unsubscribe } from '../../bolm-bridge';
import { nothing } from '../clean';
import { message } from '../entries';

export const cursorsMessages = {
  'cursors:ready': message<void>(nothing),
};

export interface CursorsEvents {
  'cursors:state': [state: unknown];
}

/** The cursors page's `window.bolmCursors`. */
export interface CursorsBridge {
  ready(): void;
  onState(callback: (state: CursorsEvents['cursors:state'][0]) => void): Unsubscribe;
}
