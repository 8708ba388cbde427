import { textOf } from 'bolm-ui/fields';
import type { Message } from '@/lib/records/messages';
import { isDeletedMessage } from '@/rules/message-rules';
import { CARD_FIELDS } from '../body/unknown-cards';

export interface Fold {
  id: string;
  hidden: Message[];
  /** Updates of one event, or a talk between agents. */
  reason: 'event' | 'agents';
  title: string;
  agentIds: string[];
}

export type StreamEntry = { message: Message } | { fold: Fold; open: boolean };

/** So many updates stay in sight; a shorter run isn't worth a fold. */
const KEPT = { event: 1, agents: 2 };
const WORTH = 3;

/** The event that an agent writes about; empty for everything else. */
export const eventKeyOf = ({ author, meta }: Message): string =>
  author.type === 'agent' ? textOf(meta?.event_session_id) || textOf(meta?.event_origin_id) : '';

/** What asks something of a person, or was answered, is never folded away. */
const matters = (message: Message): boolean =>
  isDeletedMessage(message) ||
  Boolean(message.reply_count || message.attachments?.length || message.meta?.kind) ||
  CARD_FIELDS.some((field) => message.meta?.[field] != null);

/** Messages with the same answer stand in one run; null belongs to none. */
function runKey(message: Message, mentioned: (message: Message) => boolean): string | null {
  if (message.author.type !== 'agent' || matters(message) || mentioned(message)) return null;
  const event = eventKeyOf(message);
  if (event) return `event:${event}`;
  return Number(message.meta?.hop) > 0 ? 'agents' : null;
}

/** From when to when, in ms. */
export type Span = readonly [from: number, to: number];

interface FoldOptions {
  mode: 'channel' | 'dm' | 'thread';
  /** Ids of hidden messages whose folds are open: a fold grows at both ends, they stay in it. */
  open: ReadonlySet<string>;
  /** What came while the person had the list in sight may be what they are reading: it stays. */
  watched: readonly Span[];
  myId: string | undefined;
}

/** Folds long runs of updates that nobody needs to have read; only in channels, where people talk between them. */
export function buildFolds(
  messages: readonly Message[],
  { mode, open, watched, myId }: FoldOptions,
): StreamEntry[] {
  if (mode !== 'channel') return messages.map((message) => ({ message }));
  const mentioned = (message: Message) => myId !== undefined && Boolean(message.mentions?.includes(myId));
  const mayBeRead = ({ created_at }: Message) => {
    const at = Date.parse(created_at);
    return watched.some(([from, to]) => at >= from && at < to);
  };
  const entries: StreamEntry[] = [];
  let run: Message[] = [];
  let key: string | null = null;
  const close = () => {
    const reason = key === 'agents' ? 'agents' : 'event';
    const hidden = run.slice(0, -KEPT[reason]);
    const first = hidden[0];
    if (first && hidden.length >= WORTH) {
      const id = first.id;
      const agentIds = [...new Set(hidden.flatMap(({ author }) => author.id ?? []))];
      const title =
        reason === 'event' ? textOf(run.findLast((one) => one.meta?.event_title)?.meta?.event_title) : '';
      entries.push({
        fold: { id, hidden, reason, title, agentIds },
        open: hidden.some((one) => open.has(one.id)),
      });
      run = run.slice(hidden.length);
    }
    entries.push(...run.map((message) => ({ message })));
    run = [];
  };
  for (const message of messages) {
    const next = mayBeRead(message) ? null : runKey(message, mentioned);
    if (next !== key) close();
    key = next;
    if (next) run.push(message);
    else entries.push({ message });
  }
  close();
  return entries;
}
