import { z } from 'zod';
import type { Unsubscribe } from '../../bolm-bridge';
import type { CapsuleClosing, CapsulePayload, GooFrame } from '../../capsule/payload';
import type { CapsuleMode } from '../../capsule/shape';
import { flag, nothing, text } from '../clean';
import { message } from '../entries';

/** The layout of a spoken answer. `overflow`: it has more lines than the folded row shows. */
export interface MessageMeasure {
  overflow: boolean;
  height: number;
  wide: boolean;
}

export const capsuleMessages = {
  'overlay:ready': message<void>(nothing),
  'overlay:mode': message<CapsuleMode>(z.enum(['expanded', 'minimized'])),
  'overlay:list': message<boolean>(z.boolean().catch(false)),
  'overlay:stop': message<string>(text),
  'overlay:home': message<void>(nothing),
  'overlay:message': message<boolean>(z.boolean().catch(false)),
  'overlay:message-measure': message<MessageMeasure>(
    z.object({ overflow: flag, height: z.number().min(0).max(100_000), wide: flag }),
  ),
  'overlay:hide-hints': message<void>(nothing),
  'overlay:drag': message<'start' | 'end'>(z.enum(['start', 'end']).catch('end')),
  'overlay:open': message<void>(nothing),
};

export interface CapsuleEvents {
  'overlay:state': [state: CapsulePayload | CapsuleClosing];
  /** Null when the drop between the dragged capsule and its usual place disappears. */
  'overlay:goo': [frame: GooFrame | null];
  'overlay:hover-reset': [];
}

/** The capsule page's `window.bolmOverlay`. */
export interface OverlayBridge {
  ready(): void;
  onState(callback: (state: CapsuleEvents['overlay:state'][0]) => void): Unsubscribe;
  onGoo(callback: (frame: CapsuleEvents['overlay:goo'][0]) => void): Unsubscribe;
  /** The capsule has moved away from under the pointer. */
  onHoverReset(callback: () => void): Unsubscribe;
  setMode(mode: CapsuleMode): void;
  setList(open: boolean): void;
  stop(agentId: string): void;
  home(): void;
  setMessage(open: boolean): void;
  measureMessage(measure?: Partial<MessageMeasure>): void;
  hideHints(): void;
  drag(phase: 'start' | 'end'): void;
  openApp(): void;
}
