import { z } from 'zod';
import type { IslandAgent, Unsubscribe } from '../../bolm-bridge';
import type { CapsuleRow } from '../../capsule/payload';
import type { CapsuleMode, Size } from '../../capsule/shape';
import { list, nothing, text } from '../clean';
import { message } from '../entries';
import { type TalkAudioBridge, type TalkAudioEvents, talkAudioMessages } from './talk-audio';

export type IslandKind = 'rest' | 'agents' | 'control' | 'approval' | 'talk' | 'note' | 'none';
/** Around the camera notch, below the menu bar, at the top of Windows' screen, or above its taskbar. */
export type IslandDevice = 'notch' | 'flat' | 'win' | 'corner';

/** What the island's page draws. Times are milliseconds of the application process's clock, which is `now`. */
export interface IslandState {
  kind: IslandKind;
  device: IslandDevice;
  /** The page's own size. */
  stage: Size;
  notch?: Size;
  looks: Record<string, IslandLook>;
  settings: IslandPageSettings;
  approval?: IslandApproval;
  /** Waiting behind this one. */
  approvalsMore: number;
  talk?: IslandTalk;
  control?: IslandControl;
  note?: IslandPageNote;
  agents: IslandAgent[];
  /** The panel opens under a resting pointer. */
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
  /** The setup agent, which has the brand's look. */
  guide: boolean;
}

/** Push-to-talk and the stop shortcut, as they are written on keys. */
interface IslandPageSettings {
  mode: 'hold' | 'toggle' | 'off';
  keyShort: string;
  keyLabel: string;
  toggleLabel: string;
  /** Null: whoever fits what is said. */
  target: { name: string } | null;
  stopLabel?: string;
}

export interface IslandApproval {
  id: string;
  agentId: string;
  name: string;
  /** As in "wants to read a file". */
  action: string;
  /** What exactly: all that the person allows. */
  summary: string;
  expiresAt: number;
  /** The decision is on its way. */
  busy: boolean;
  /** The last one didn't arrive. */
  error: boolean;
}

/** What push-to-talk is doing. */
export interface IslandTalk {
  phase: 'listen' | 'think' | 'answer' | 'error';
  agentId: string | null;
  name: string | null;
  /** The recipient is chosen by what is said. */
  auto: boolean;
  sent: boolean;
  speaking: boolean;
  /** Of the microphone, from 0 to 1; null until it is open. */
  level: number | null;
  text: string | null;
  actions: readonly { id: string; label: string }[];
  /** It has been seen, and stays in case nothing else wants to be. */
  waits?: boolean;
}

/** Who operates this computer. */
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

/** Where a closed island at the notch has its content. */
export interface IslandWing {
  side: 'left' | 'right' | 'drop';
  width: number;
  /** So many mascots fit. */
  cats: number;
}

/** An area that takes clicks, within the page. */
export interface IslandRect {
  x: number;
  y: number;
  w: number;
  h: number;
  /** It lies over the menu bar. */
  zone?: 'wing';
}

const action = z.discriminatedUnion('type', [
  z.object({ type: z.literal('mode'), mode: z.enum(['expanded', 'minimized']) }),
  z.object({ type: z.literal('note-open'), id: text }),
  z.object({ type: z.literal('open-bolm') }),
  // Only a plain yes allows anything.
  z.object({ type: z.literal('decide'), id: text, allow: z.boolean() }),
  z.object({ type: z.literal('talk-open') }),
  z.object({ type: z.literal('talk-stop') }),
  z.object({ type: z.literal('talk-action'), id: text }),
  z.object({ type: z.literal('stop'), agentId: text }),
  z.object({ type: z.literal('hide-hints') }),
  z.object({ type: z.literal('open-agent'), agentId: text }),
]);

/** What the person does at the island. */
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
