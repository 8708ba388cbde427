import { applyThreadReadChange, applyThreadReply } from '@/areas/threads/thread-list';
import { isDeletedMessage } from '@/conversation/message-rules';
import { setBadgeCount } from './badge';
import { refreshContextUnread } from './notifications';
import { isConversationVisible, visibilityInput } from './presence';
import type { AuthorType, Channel, Message, ReadChange } from './records';
import { isSetupActionMessage } from './setup-actions';
import { getApi, getState, setState } from './state';
import { scheduleThreadInboxReload, scheduleThreadRead } from './thread-inbox';

type RootId = string | null | undefined;

interface Place {
  channelId: string | null;
  threadRootId: string | null;
}

/**
 * Conversations that the person marked unread while looking at them: the page must not mark them read
 * again by itself.
 */
export class KeptUnread {
  private readonly places = new Map<string, Place>();

  private key = (channelId: string, threadRootId: RootId) => `${channelId}:${threadRootId || ''}`;

  get size(): number {
    return this.places.size;
  }

  hold(channelId: string, threadRootId?: RootId): void {
    this.places.set(this.key(channelId, threadRootId), { channelId, threadRootId: threadRootId || null });
  }

  has(channelId: string | null | undefined, threadRootId?: RootId): boolean {
    return Boolean(channelId) && this.places.has(this.key(channelId!, threadRootId));
  }

  release(channelId: string, threadRootId?: RootId): void {
    this.places.delete(this.key(channelId, threadRootId));
  }

  /** Drops all but the conversation in view. */
  keep(view: Place): void {
    for (const [key, place] of this.places) {
      const inView = place.threadRootId
        ? place.threadRootId === view.threadRootId
        : place.channelId === view.channelId;
      if (!inView) this.places.delete(key);
    }
  }

  clear(): void {
    this.places.clear();
  }
}

export const keptUnread = new KeptUnread();

/** Nobody waits for it: the counts shown are set already, and a failure is made good by the next load. */
export function markConversationRead(channelId: string, threadRootId?: RootId): void {
  getApi()
    ?.markRead(channelId, threadRootId)
    .then((unread) => {
      if (unread !== undefined) setBadgeCount(unread);
    })
    .catch(() => {});
}

export function applyChannelUnread(
  channels: Channel[],
  change: Pick<ReadChange, 'channel_id' | 'thread_root_id' | 'unread_count'>,
): Channel[] {
  if (change.thread_root_id) return channels;
  const count = Math.floor(Number(change.unread_count));
  const unread = Number.isFinite(count) ? Math.max(0, count) : 0;
  const channel = channels.find((entry) => entry.id === change.channel_id);
  if (!channel || channel.unread_count === unread) return channels;
  return channels.map((entry) => (entry === channel ? { ...channel, unread_count: unread } : entry));
}

/** The service says that a conversation was read, or marked unread, here or on another device. */
export function handleReadChanged(change: ReadChange): void {
  if (!change.channel_id) return;
  if (change.badge !== undefined) setBadgeCount(change.badge);
  const state = getState();
  if ((change.org_id || null) !== state.contextOrgId) {
    void refreshContextUnread();
    return;
  }
  if (change.unread_count > 0) {
    keptUnread.hold(change.channel_id, change.thread_root_id);
    const otherView =
      state.threadsOpen || state.filesOpen || state.memoryOpen || state.boardOpen || state.modulesOpen;
    keptUnread.keep({
      channelId: otherView ? null : state.activeChannelId,
      threadRootId: state.openThreadId,
    });
  }
  if (change.thread_root_id) {
    const { state: threadList, unknown } = applyThreadReadChange(state.threadList, change);
    if (unknown) scheduleThreadInboxReload();
    else if (threadList !== state.threadList) setState({ threadList });
    return;
  }
  const channels = applyChannelUnread(state.channels, change);
  if (channels !== state.channels) setState({ channels });
}

export function isOwnMessage(message: Message): boolean {
  const me = getState().profile?.user.id;
  return message.author.type === 'user' && me !== undefined && message.author.id === me;
}

const QUIET_KINDS = new Set<unknown>([
  'not_member',
  'member_added',
  'member_removed',
  'context_reset',
  'context_compacted',
  'context_overflow',
  'topic_started',
  'topic_closed',
]);

/** Notes that never count as unread. */
export const isQuietSystemMessage = (author: AuthorType, meta: Message['meta']): boolean =>
  author === 'system' && QUIET_KINDS.has(meta?.kind);

/** A thread reply arrived over the live socket. */
export function noteThreadMessage(reply: Message): void {
  const { channel_id: channelId, thread_root_id: rootId, author, meta } = reply;
  if (!rootId) return;
  const state = getState();
  const place = { orgId: state.contextOrgId, channelId, threadRootId: rootId };
  const open = isConversationVisible(visibilityInput(state), place) && !keptUnread.has(channelId, rootId);
  const mine = isOwnMessage(reply);
  const quiet = isQuietSystemMessage(author.type, meta) || isSetupActionMessage(author.type, meta);
  const { state: threadList, unknown } = applyThreadReply(state.threadList, reply, { mine, quiet, open });
  if (unknown) scheduleThreadInboxReload();
  else if (threadList !== state.threadList) setState({ threadList });
  if (open && !mine) scheduleThreadRead(channelId, rootId);
}

export function canMarkUnread(message: Message, myUserId: string | null | undefined): boolean {
  const { type, id } = message.author;
  if (isDeletedMessage(message) || type === 'system' || (type === 'user' && id === myUserId)) return false;
  return !message.id.startsWith('local-');
}
