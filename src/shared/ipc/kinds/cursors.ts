import type { Unsubscribe } from '../../bolm-bridge';
import { nothing } from '../clean';
import { message } from '../entries';

export type CursorAction = 'move' | 'click' | 'double' | 'right' | 'scroll' | 'type' | 'idle';

export interface AgentCursor {
  /** Id of the agent. */
  id: string;
  /** Changes with every step of the pointer, and only then. */
  seq: number;
  name: string;
  /** Position within the window, in points. */
  x: number;
  y: number;
  action: CursorAction;
  /** Whether this is the guide, which always has the product's own mascot. */
  guide: boolean;
  icon: string | null;
  avatarColor: string | null;
}

/** All pointers of one display. Pointers that are missing here disappear. */
export interface CursorState {
  cursors: AgentCursor[];
  /** Size of the window. */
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
