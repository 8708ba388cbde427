import { z } from 'zod';
import type { IslandAgent, Unsubscribe } from '../../bolm-bridge';
import type { CapsuleRow } from '../../capsule/payload';
import type { CapsuleMode, Size } from '../../capsule/shape';
import { list, nothing, text } from '../clean';
import { message } from '../entries';
import { type TalkAudioBridge, type TalkAudioEvents, talkAudioMessages } from './talk-audio';

export type IslandKind = 'rest' | 'agents' | 'control' | 'approval' | 'talk' | 'note' | 'none';
/** Where the island is: at the notch, below the menu bar, or on Windows at the top of the screen or at the taskbar. */
export type IslandDevice = 'notch' | 'flat' | 'win' | 'corner';

/** Everything that the island's page renders. Times are in ms by the application process's clock, as is `now`. */
export interface IslandState {
  kind: IslandKind;
  device: IslandDevice;
  /** Size of the page. */
  stage: Size;
  notch?: Size;
  looks: Record<string, IslandLook>;
  settings: IslandPageSettings;
  approval?: IslandApproval;
  /** How many more approvals are waiting. */
  approvalsMore: number;
  talk?: IslandTalk;
  control?: IslandControl;
  note?: IslandPageNote;
  agents: IslandAgent[];
  /** The panel opens while the pointer rests on the island. */
  hoverOpens: boolean;
  reduce: boolean;
  platform: string;
  locale: string;
  now: number;
  wing: IslandWing | null;
}

export interface IslandLook {
  name: string;
  icon: string | null;
  avatar_color: string | null;
  /** Whether this is the guide, which always has the product's own mascot. */
  guide: boolean;
}

/** The shortcuts for push-to-talk and for Stop, as people read them on their keys. */
interface IslandPageSettings {
  mode: 'hold' | 'toggle' | 'off';
  keyShort: string;
  keyLabel: string;
  toggleLabel: string;
  /** Null if the recipient is chosen by what the person says. */
  target: { name: string } | null;
  stopLabel?: string;
}

export interface IslandApproval {
  id: string;
  agentId: string;
  name: string;
  /** The agent's intention, such as "wants to read a file". */
  action: string;
  /** Exactly what the person would allow. */
  summary: string;
  expiresAt: number;
  /** The person's decision is being sent. */
  busy: boolean;
  /** The person's last decision could not be sent. */
  error: boolean;
}

/** The current state of push-to-talk. */
export interface IslandTalk {
  phase: 'listen' | 'think' | 'answer' | 'error';
  agentId: string | null;
  name: string | null;
  /** The recipient is chosen by what the person says. */
  auto: boolean;
  sent: boolean;
  speaking: boolean;
  /** Level of the microphone, from 0 to 1; null until it is open. */
  level: number | null;
  text: string | null;
  actions: readonly { id: string; label: string }[];
  /** Whether this is an earlier failure, which is hidden while the island shows agents that operate this computer. */
  waits?: boolean;
}

/** The agents that operate this computer. */
export interface IslandControl {
  mode: CapsuleMode;
  canHideHints: boolean;
  /** At least one; the first is shown large. */
  agents: CapsuleRow[];
}

export interface IslandPageNote {
  id: string;
  kind: 'wait' | 'done';
  agentId: string;
  name: string;
  text: string;
}

/** Where a closed island at the notch shows its content. */
export interface IslandWing {
  side: 'left' | 'right' | 'drop';
  width: number;
  /** How many agents' mascots fit into `width`. */
  cats: number;
}

/** An area of the page that takes clicks. */
export interface IslandRect {
  x: number;
  y: number;
  w: number;
  h: number;
  /** Set if the area covers the menu bar. */
  zone?: 'wing';
}

const action = z.discriminatedUnion('type', [
  z.object({ type: z.literal('mode'), mode: z.enum(['expanded', 'minimized']) }),
  z.object({ type: z.literal('note-open'), id: text }),
  z.object({ type: z.literal('open-bolm') }),
  // Strictly a boolean: no other value may count as permission.
  z.object({ type: z.literal('decide'), id: text, allow: z.boolean() }),
  z.object({ type: z.literal('talk-open') }),
  z.object({ type: z.literal('talk-stop') }),
  z.object({ type: z.literal('talk-action'), id: text }),
  z.object({ type: z.literal('stop'), agentId: text }),
  z.object({ type: z.literal('hide-hints') }),
  z.object({ type: z.literal('open-agent'), agentId: text }),
]);

/** An action of the person on the island. */
export type IslandAction = z.infer<typeof action>;

const rect = z.object({
  x: z.number(),
  y: z.number(),
  w: z.number().positive(),
  h: z.number().positive(),
  zone: z.literal('wing').optional().catch(undefined),
});

export const islandMessages = {
  ...talkAudioMessages,
  'island:ready': message<void>(nothing),
  'island:hits': message<IslandRect[]>(list<IslandRect>(rect, 100)),
  'island:action': message<IslandAction>(action),
};

export interface IslandEvents extends TalkAudioEvents {
  'island:state': [state: IslandState];
  'island:hover': [over: boolean];
  'island:level': [level: number];
  'island:dodge': [aside: boolean];
  'island:wing': [folded: boolean];
}

/** The island page's `window.bolmIsland`. */
export interface IslandBridge extends TalkAudioBridge {
  ready(): void;
  onState(callback: (state: IslandState) => void): Unsubscribe;
  onHover(callback: (over: boolean) => void): Unsubscribe;
  onLevel(callback: (level: number) => void): Unsubscribe;
  onDodge(callback: (aside: boolean) => void): Unsubscribe;
  onWing(callback: (folded: boolean) => void): Unsubscribe;
  hits(rectangles: IslandRect[]): void;
  action(action: IslandAction): void;
}
