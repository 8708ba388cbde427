import { z } from 'zod';
import type { Unsubscribe } from '../../bolm-bridge';
import type { Size } from '../../capsule/shape';
import { list, nothing } from '../clean';
import { message } from '../entries';

/** In points from the top left corner of the display, which is also that of the page. */
export interface StageRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface StageAgent {
  id: string;
  name: string;
  icon: string | null;
  avatarColor: string | null;
  /** Whether this is the guide, which always has the product's own mascot. */
  guide: boolean;
}

export interface StageSurroundings {
  size: Size;
  /** Where the capsule is; null while it is hidden. */
  capsule: StageRect | null;
  /** Areas to keep free: menu bar, Dock, taskbar and the controls of the other floating windows. */
  reserved: StageRect[];
  /** An agent is waiting for the person's approval. Until it is decided, the stage shows nothing. */
  asking: boolean;
  locale: string;
  platform: string;
}

/** An agent's command to the stage. */
export interface StageCommand extends StageSurroundings {
  /** Number of the command, which its reply repeats. */
  seq: number;
  now: number;
  /** How long the agent waits for the reply. */
  waitMs: number;
  agent: StageAgent;
  /** The command's arguments as the agent sent them, not yet checked. */
  args: unknown;
}

export type StageReply = { seq: number } & ({ result: unknown } | { error: string });

export interface StageLayout {
  /** Areas that take clicks. */
  hits: StageRect[];
  /** Ids of the agents that show something on the stage. */
  agents: string[];
  count: number;
}

const MOST_HITS = 40;

const rect = z.object({ x: z.number(), y: z.number(), w: z.number(), h: z.number() });
const seq = z.number();

export const stageMessages = {
  'onscreen:ready': message<void>(nothing),
  'onscreen:reply': message<StageReply>(
    z.union([z.object({ seq, error: z.string() }), z.object({ seq, result: z.unknown() })]),
  ),
  'onscreen:layout': message<StageLayout>(
    z.object({
      hits: list<StageRect>(rect, MOST_HITS),
      agents: list<string>(z.string()),
      count: z.number().catch(0),
    }),
  ),
  'onscreen:drag': message<boolean>(z.boolean().catch(false)),
  'onscreen:hidden': message<string[]>(list<string>(z.string(), 20)),
};

export interface StageEvents {
  'onscreen:command': [command: StageCommand];
  /** Sent when something changes that the stage takes into account, such as the capsule's position. */
  'onscreen:around': [around: StageSurroundings];
  /** Removes everything that an agent shows. Null means all agents. */
  'onscreen:clear': [what: { agentId: string | null; reason: string }];
  'onscreen:hide-all': [what: { reason: string }];
  'onscreen:dodge': [point: { x: number; y: number }];
}

/** The stage page's `window.bolmOnscreen`. */
export interface OnscreenBridge {
  ready(): void;
  onCommand(callback: (command: StageEvents['onscreen:command'][0]) => void): Unsubscribe;
  onAround(callback: (around: StageEvents['onscreen:around'][0]) => void): Unsubscribe;
  onClear(callback: (what: StageEvents['onscreen:clear'][0]) => void): Unsubscribe;
  onHideAll(callback: (what: StageEvents['onscreen:hide-all'][0]) => void): Unsubscribe;
  onDodge(callback: (point: StageEvents['onscreen:dodge'][0]) => void): Unsubscribe;
  reply(reply: StageReply): void;
  layout(layout: StageLayout): void;
  drag(on: boolean): void;
  hidden(agentIds: readonly string[]): void;
}
