import type { MessageMeta } from '@/lib/records/messages';

/** Files that a line can carry, made in code. */
export type Prop = 'lamp-picture' | 'river-picture' | 'lamp-model' | 'offer' | 'programme' | 'stock';

export interface ScriptLine {
  /** Handle of a person or an agent; nobody for a line of the system. */
  by: string | null;
  text: string;
  /** Minutes since the line before; three when missing. */
  after?: number;
  files?: Prop[];
  meta?: MessageMeta;
  /** Puts a run with these steps behind an agent's line. */
  work?: [title: string, result: string][];
  /** Answers in its thread. */
  thread?: ScriptLine[];
}

export interface Scene {
  channel: string;
  /** Days ago and the time of day, or minutes ago. */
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
