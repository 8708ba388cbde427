import type { MessageMeta } from '@/lib/records/messages';

/** Files that can be attached to a message of the demo. `fill.ts` generates them. */
export type Prop = 'lamp-picture' | 'river-picture' | 'lamp-model' | 'offer' | 'programme' | 'stock';

export interface ScriptLine {
  /** The author's handle. Null for an event of the service itself. */
  by: string | null;
  text: string;
  /** The minutes since the previous message. The default is three. */
  after?: number;
  files?: Prop[];
  meta?: MessageMeta;
  /** Adds a run with these steps to an agent's message. */
  work?: [title: string, result: string][];
  /** The replies in the message's thread. */
  thread?: ScriptLine[];
}

export interface Scene {
  channel: string;
  /** The start of the scene: days ago and the time of day, or minutes ago. */
  at: [days: number, time: string] | number;
  lines: ScriptLine[];
}

export const say = (by: string, text: string, more: Partial<ScriptLine> = {}): ScriptLine => ({
  by,
  text,
  ...more,
});
export const note = (meta: MessageMeta, more: Partial<ScriptLine> = {}): ScriptLine => ({
  by: null,
  text: '',
  meta,
  ...more,
});
