import type { Message } from '@/lib/records/messages';
import { counters, getState, setState } from '../state';
import type { MessageList } from '../types';

/** `lists` contains the top-level messages by channel id, `threads` each thread's root and replies by root id. */
type Field = 'lists' | 'threads';

export const putList = (field: Field, id: string, list: MessageList) =>
  setState((state) => ({ [field]: { ...state[field], [id]: list } }));

/** Changes a list, unless it was removed in the meantime. */
export function patchList(field: Field, id: string, patch: Partial<MessageList>): void {
  const list = getState()[field][id];
  if (list) putList(field, id, { ...list, ...patch });
}

const generations = new Map<string, number>();

/** Makes all pending requests for the list ignore their response. */
export const invalidateLoads = (id: string) => void generations.set(id, (generations.get(id) ?? 0) + 1);

/** Returns a function that returns false as soon as a newer load of the list or the workspace has begun. */
export function currentLoad(id: string): () => boolean {
  const generation = generations.get(id);
  const workspace = counters.loadGeneration;
  return () => generation === generations.get(id) && workspace === counters.loadGeneration;
}

/**
 * Collects the messages that arrive over the live socket during a request for the same list. Without them, an older
 * response would remove new messages or revert changed ones.
 */
export class Arrivals {
  private static readonly watching = new Set<Arrivals>();
  private readonly messages = new Map<string, Message>();
  private readonly answered = new Set<string>();

  constructor(
    private readonly channelId: string,
    private readonly threadRootId: string | null = null,
  ) {
    Arrivals.watching.add(this);
  }

  static note(message: Message): void {
    for (const watch of Arrivals.watching)
      if (watch.concerns(message)) watch.messages.set(message.id, message);
  }

  /** Notes that a reply was added to the reply count of this thread root. */
  static noteReplyTo(rootId: string): void {
    for (const watch of Arrivals.watching) watch.answered.add(rootId);
  }

  end(): void {
    Arrivals.watching.delete(this);
  }

  /** Returns the messages of the response, each in its newest version. `shown` is the current list. */
  refresh(answer: Message[], shown: Message[]): Message[] {
    return answer.map((message) => {
      const live = this.messages.get(message.id);
      if (live || !this.answered.has(message.id)) return live ?? message;
      const counted = shown.find((entry) => entry.id === message.id);
      return (counted?.reply_count ?? 0) > (message.reply_count ?? 0)
        ? { ...message, reply_count: counted!.reply_count, reply_agents: counted!.reply_agents }
        : message;
    });
  }

  /** Like `refresh`, for a response that included the newest message. Adds the messages that have arrived since. */
  extend(answer: Message[], shown: Message[]): Message[] {
    const newest = Math.max(...answer.map((message) => Date.parse(message.created_at) || 0));
    const held = new Set(answer.map((message) => message.id));
    const tail = [...shown, ...this.messages.values()].filter(
      (message) => !held.has(message.id) && Date.parse(message.created_at) >= newest,
    );
    return mergeMessages(this.refresh(answer, shown), tail);
  }

  private concerns(message: Message): boolean {
    if (message.channel_id !== this.channelId) return false;
    if (this.threadRootId === null) return !message.thread_root_id;
    return message.id === this.threadRootId || message.thread_root_id === this.threadRootId;
  }
}

/** Merges two lists and sorts them oldest first. If both contain a message, the one from `second` is used. */
export function mergeMessages(first: Message[], second: Message[]): Message[] {
  const byId = new Map(first.map((message) => [message.id, message]));
  for (const message of second) byId.set(message.id, message);
  return [...byId.values()].sort((a, b) =>
    a.created_at === b.created_at ? 0 : a.created_at < b.created_at ? -1 : 1,
  );
}

export const hasMessage = (items: Message[] | undefined, id: string): boolean =>
  items?.some((message) => message.id === id) ?? false;

export function findMessage(
  channelId: string,
  messageId: string,
  threadRootId?: string | null,
): Message | undefined {
  const { lists, threads } = getState();
  const isIt = (message: Message) => message.id === messageId;
  return lists[channelId]?.items.find(isIt) ?? threads[threadRootId || messageId]?.items.find(isIt);
}
