import { textOf } from 'bolm-ui/fields';
import type { Message } from '@/lib/records/messages';
import { isDeletedMessage } from '@/rules/message-rules';
import { CARD_FIELDS } from '../body/unknown-cards';

export interface Fold {
  id: string;
  hidden: Message[];
  /** Whether the hidden messages are updates of one event, or messages between agents. */
  reason: 'event' | 'agents';
  title: string;
  agentIds: string[];
}

export type StreamEntry = { message: Message } | { fold: Fold; open: boolean };

/** How many of the latest messages stay visible after a fold, by the reason for the fold. */
const KEPT = { event: 1, agents: 2 };
/** A fold hides at least this many updates. */
const WORTH = 3;

/** Returns the event that an agent's message is about, or an empty string. */
export const eventKeyOf = ({ author, meta }: Message): string =>
  author.type === 'agent' ? textOf(meta?.event_session_id) || textOf(meta?.event_origin_id) : '';

/** Messages with a card, replies or attachments are never folded away, and neither are deleted ones. */
const matters = (message: Message): boolean =>
  isDeletedMessage(message) ||
  Boolean(message.reply_count || message.attachments?.length || message.meta?.kind) ||
  CARD_FIELDS.some((field) => message.meta?.[field] != null);

/** Neighbouring messages with the same key can share a fold. Null means that the message is never folded. */
function runKey(message: Message, mentioned: (message: Message) => boolean): string | null {
  if (message.author.type !== 'agent' || matters(message) || mentioned(message)) return null;
  const event = eventKeyOf(message);
  if (event) return `event:${event}`;
  return Number(message.meta?.hop) > 0 ? 'agents' : null;
}

/** A period of time, in ms. */
export type Span = readonly [from: number, to: number];

interface FoldOptions {
  mode: 'channel' | 'dm' | 'thread';
  /** Open folds, each by the id of one of its messages: a fold can grow at both ends, but that message stays in it. */
  open: ReadonlySet<string>;
  /** When the list was visible. Messages that arrived at these times aren't folded: the person may be reading them. */
  watched: readonly Span[];
  myId: string | undefined;
}

/** Folds long runs of updates that nobody needs to read. Only in channels, where people write in between. */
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
