import type { Message } from '@/lib/records/messages';
import { isDeletedMessage } from '@/rules/message-rules';
import { dayKey } from '@/ui/dates';
import type { RowLook } from '../message/message-row-props';
import { eventKeyOf, type Fold, type StreamEntry } from './folds';
import { messageKind } from './message-kind';

interface MessageRowItem {
  kind: 'message';
  message: Message;
  look: RowLook | null;
  /** Whether the row belongs to the same group as the one above. */
  grouped: boolean;
  last: boolean;
  status: boolean;
  instrGroup?: Message[];
}

type StreamRow = MessageRowItem | { kind: 'day'; at: string } | { kind: 'fold'; fold: Fold; open: boolean };

/** Consecutive messages of one author are grouped if less than this time has passed between them. */
const GROUP_MS = 300_000;

/**
 * Returns whether to show a message as an agent's, as the person's own or as another person's. Null for deleted
 * messages and for most of the system's.
 */
function messageLook(message: Message, userId: string | null | undefined): 'agent' | 'mine' | 'human' | null {
  if (isDeletedMessage(message)) return null;
  const { type, id } = message.author;
  if (type === 'system') {
    const kind = messageKind(message);
    return kind === 'schedule' || kind === 'reminder' ? 'agent' : null;
  }
  if (type === 'agent') return 'agent';
  return id === userId ? 'mine' : 'human';
}

const isScheduleNote = (message: Message) => {
  const kind = messageKind(message);
  return kind === 'schedule' || kind === 'reminder';
};

/** Groups consecutive changes of one agent's instructions within a day: the first one's row shows them all. */
function instructionGroups(entries: readonly StreamEntry[]): Map<string, Message[]> {
  const groups = new Map<string, Message[]>();
  let group: Message[] | undefined;
  for (const entry of entries) {
    const message = 'message' in entry ? entry.message : null;
    if (!message || messageKind(message) !== 'instructions') {
      group = undefined;
      continue;
    }
    const head = group?.[0];
    const joins =
      head?.meta?.agent_id === message.meta?.agent_id &&
      dayKey(head?.created_at) === dayKey(message.created_at);
    if (!group || !joins) group = [];
    group.push(message);
    groups.set(message.id, group);
  }
  return groups;
}

export interface StreamOptions {
  userId: string | null | undefined;
  /** The agent on the right in a conversation between two agents. */
  rightAgent: string | null;
  showDays: boolean;
  /** The time that the person's pending messages will have, roughly; null without any. */
  pendingAt: string | null;
}

function joins(before: Message | null, message: Message): boolean {
  if (!before || before.reply_count || isDeletedMessage(before) || isDeletedMessage(message)) return false;
  return (
    before.author.type === message.author.type &&
    before.author.id === message.author.id &&
    Date.parse(message.created_at) - Date.parse(before.created_at) < GROUP_MS
  );
}

/** Returns the rows of a list: its messages in groups, its folds, and a line where each day begins. */
export function streamRows(entries: readonly StreamEntry[], options: StreamOptions): StreamRow[] {
  const { userId, rightAgent, showDays, pendingAt } = options;
  const messages = entries.flatMap((entry) => ('message' in entry ? entry.message : entry.fold.hidden));
  const ownLast = messages.findLast(
    (message) => message.author.type === 'user' && message.author.id === userId && !isDeletedMessage(message),
  );
  const instructions = instructionGroups(entries);
  const rows: StreamRow[] = [];
  let previous: Message | null = null;
  let day = '';
  let eventKey = '';
  let scheduleAgent: unknown = null;
  let open: { look: RowLook; last: MessageRowItem } | null = null;
  const closeGroup = () => {
    if (open) open.last.last = true;
    open = null;
  };
  const beginDay = (at: string) => {
    const next = dayKey(at);
    if (next === day) return false;
    day = next;
    closeGroup();
    if (showDays) rows.push({ kind: 'day', at });
    return true;
  };

  for (const entry of entries) {
    if (!('message' in entry)) {
      closeGroup();
      previous = null;
      beginDay(entry.fold.hidden[0]!.created_at);
      day = dayKey(entry.fold.hidden.at(-1)!.created_at);
      rows.push({ kind: 'fold', ...entry });
      continue;
    }
    const { message } = entry;
    const group = instructions.get(message.id);
    if (group && group[0] !== message) continue;

    const newDay = beginDay(message.created_at);
    const joined = !newDay && joins(previous, message);
    const key = eventKeyOf(message);
    const newEvent = key !== '' && key !== eventKey;
    eventKey = key;
    previous = message;

    let look: RowLook | null = messageLook(message, userId);
    if (look === 'agent' && rightAgent && message.author.type === 'agent') {
      look = message.author.id === rightAgent ? 'pairR' : 'pairL';
    }
    const row: MessageRowItem = {
      kind: 'message',
      message,
      look,
      grouped: joined && !newEvent,
      last: true,
      status: false,
    };
    if (group) row.instrGroup = group;
    if (!look) {
      scheduleAgent = null;
      closeGroup();
      rows.push(row);
      continue;
    }
    const ofSchedule = !newDay && scheduleAgent !== null && message.author.id === scheduleAgent;
    const current = open as { look: RowLook; last: MessageRowItem } | null;
    const continues = current?.look === look && (joined || ofSchedule) && (!newEvent || ofSchedule);
    if (!continues) {
      closeGroup();
      row.grouped = false;
    }
    if (continues && current) current.last.last = false;
    row.status = message === ownLast;
    open = { look, last: row };
    rows.push(row);
    scheduleAgent = isScheduleNote(message) ? (message.meta?.agent_id ?? null) : null;
  }
  if (!pendingAt) return rows;
  const end = open as { look: RowLook; last: MessageRowItem } | null;
  // The line of a new day appears with the pending message. Otherwise, the list would move again on delivery.
  const newDay = beginDay(pendingAt);
  if (end?.look === 'mine') Object.assign(end.last, { last: newDay, status: false });
  return rows;
}
