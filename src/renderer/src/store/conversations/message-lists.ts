import type { Message } from '@/lib/records/messages';
import { counters, getState, setState } from '../state';
import type { MessageList } from '../types';

/** `lists` holds a channel's own messages by channel id, `threads` a root with its replies by root id. */
type Field = 'lists' | 'threads';

export const putList = (field: Field, id: string, list: MessageList) =>
  setState((state) => ({ [field]: { ...state[field], [id]: list } }));

/** Only while the list exists: a list that went away meanwhile stays away. */
export function patchList(field: Field, id: string, patch: Partial<MessageList>): void {
  const list = getState()[field][id];
  if (list) putList(field, id, { ...list, ...patch });
}

const generations = new Map<string, number>();

/** Makes every request for the list that is still under way drop its answer. */
export const overtakeLoads = (id: string) => void generations.set(id, (generations.get(id) ?? 0) + 1);

/** A test that holds until a newer load of the list, or of the whole workspace, begins. */
export function currentLoad(id: string): () => boolean {
  const generation = generations.get(id);
  const workspace = counters.loadGeneration;
  return () => generation === generations.get(id) && workspace === counters.loadGeneration;
}

/**
 * What came over the live socket while a request for the same list was under way. Its answer may be older:
 * without this, a message that arrived or changed meanwhile would vanish or change back.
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

  /** A reply was counted on its root. */
  static noteReplyTo(rootId: string): void {
    for (const watch of Arrivals.watching) watch.answered.add(rootId);
  }

  end(): void {
    Arrivals.watching.delete(this);
  }

  /** The answer's messages, each in its newest version. `shown` is the list as the person sees it. */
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

  /** As `refresh`, for an answer that reaches the newest message: what is newer still is added. */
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

/** One record per id, the second list's where both have it; oldest first. */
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
