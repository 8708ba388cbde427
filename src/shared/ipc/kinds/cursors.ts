import type { Unsubscribe } from '../../bolm-bridge';
import { nothing } from '../clean';
import { message } from '../entries';

export type CursorAction = 'move' | 'click' | 'double' | 'right' | 'scroll' | 'type' | 'idle';

export interface AgentCursor {
  /** The agent's. */
  id: string;
  /** Changes exactly when the pointer takes a step. */
  seq: number;
  name: string;
  /** In the window's own points. */
  x: number;
  y: number;
  action: CursorAction;
  /** The setup agent, which has the brand's look. */
  guide: boolean;
  icon: string | null;
  avatarColor: string | null;
}

/** All pointers of one display; what is missing leaves. */
export interface CursorState {
  cursors: AgentCursor[];
  /** The window's. */
  size?: { width: number; height: number };
  lang?: 'de' | 'en';
}

export const cursorsMessages = {
  'cursors:ready': message<void>(nothing),
};

export interface CursorsEvents {
  'cursors:state': [state: CursorState];
}

/** The cursors page's `window.bolmCursors`. */
export interface CursorsBridge {
  ready(): void;
  onState(callback: (state: CursorState) => void): Unsubscribe;
}
