/*
 * Turns calls about channels, messages, unread counts, attachments and tiles into requests to the
 * service. A method builds the path and the body, sends them through the shared transport and
 * converts the answer where callers need a fixed shape. Nothing is stored here: the conversation,
 * thread or agent concerned comes with the call.
 */
import { readContextUsage } from '@/lib/readers/conversations';
import { readChannel, readMessage } from '@/lib/readers/messages';
import { path, query } from './path';
import { listOf, member, withoutEmpty } from './responses';
import { CHANNELS, type MessagePage, messagesPath } from './start-paths';
import { LONG_TIMEOUT } from './timeout';
import type { RequestOptions, Transport } from './transport';

export interface MessageBody {
  content: string;
  thread_root_id?: string | null;
  attachment_ids?: string[];
  meta?: Record<string, unknown> | null;
}

/** Limits a request to one thread, one agent or both. If empty, the request applies to the whole conversation. */
interface ConversationPart {
  threadRootId?: string | null;
  agentId?: string | null;
}

interface UnreadMark {
  channel_id: string;
  thread_root_id?: string | null;
  unread_count: number;
  org_id?: string | null;
  unread_conversations?: number;
  badge?: number;
}

interface ContextUnreadRow {
  /** Null for the personal context. */
  org_id: string | null;
  unread: number;
  notify: number;
}

/**
 * Translates the names to those of the service. With `threadRootId` 'r' and `agentId` 'a' the body
 * is `{ thread_root_id: 'r', agent_id: 'a' }`; a part that is null is left out.
 */
const partBody = (part: ConversationPart) =>
  withoutEmpty({ thread_root_id: part.threadRootId, agent_id: part.agentId });

/** Returns the number of unread conversations if the response contains it. */
export const unreadCount = (answer: unknown): number | undefined => {
  const count = member<unknown>(answer, 'unread_conversations');
  // Checks the type and not the truth of the value, because 0 is a valid count. A missing count
  // stays undefined.
  return typeof count === 'number' ? count : undefined;
};

/** Reads the response to an action on a tile. It contains the whole message or only the tile. */
const readTileAnswer = (answer: unknown) => ({
  message: readMessage(member(answer, 'message')),
  tile: member<unknown>(answer, 'tile'),
});

/**
 * Methods that insert an id into a path are async, so an error while the path is built also
 * reaches the caller as a rejected promise and not as a synchronous throw.
 */
export const conversationEndpoints = (api: Transport) => ({
  listChannels: () => api.readList(readChannel, 'GET', CHANNELS),
  // `agent_ids` stays outside `withoutEmpty`, so the list is sent even if it has no entries.
  createChannel: (channel: { name: string; topic?: string | null; agent_ids: string[] }) =>
    api.read(readChannel, 'POST', CHANNELS, {
      name: channel.name,
      ...withoutEmpty({ topic: channel.topic }),
      agent_ids: channel.agent_ids,
    }),
  // The patch is sent unchanged. A null topic therefore reaches the service, whereas
  // `createChannel` leaves it out.
  updateChannel: async (channel: string, patch: { name?: string; topic?: string | null }) =>
    api.read(readChannel.partial, 'PATCH', path`/bolm/channels/${channel}`, patch),
  deleteChannel: async (channel: string): Promise<void> => {
    await api.req('DELETE', path`/bolm/channels/${channel}`);
  },
  addMember: async (
    channel: string,
    type: string,
    id: string,
    wakeMessageId?: string | null,
  ): Promise<void> => {
    const body = { type, id, ...withoutEmpty({ wake_message_id: wakeMessageId }) };
    await api.req('POST', path`/bolm/channels/${channel}/members`, body);
  },
  removeMember: async (channel: string, type: string, id: string): Promise<void> => {
    // The three values are inserted separately, so a slash within an id is encoded and can't add a
    // path segment.
    await api.req('DELETE', path`/bolm/channels/${channel}/members/${type}/${id}`);
  },
  openDm: async (agent: string) => api.read(readChannel, 'POST', path`/bolm/dm/${agent}`),

  listMessages: async (channel: string, page?: MessagePage, terms?: RequestOptions) =>
    api.readList(readMessage, 'GET', messagesPath(channel, page), undefined, terms),
  postMessage: async (channel: string, message: MessageBody, terms?: RequestOptions) => {
    // `content` is sent even without text, as a message may consist of attachments alone. An empty
    // array is truthy, so `length &&` turns it into 0, which `withoutEmpty` drops. With
    // `attachment_ids: []` and `thread_root_id: null`, neither member is in the body.
    const body = {
      content: message.content,
      ...withoutEmpty({
        thread_root_id: message.thread_root_id,
        attachment_ids: message.attachment_ids?.length && message.attachment_ids,
        meta: message.meta,
      }),
    };
    return api.read(readMessage, 'POST', path`/bolm/channels/${channel}/messages`, body, terms);
  },
  deleteMessage: async (message: string, org?: string | null) =>
    readMessage(await api.req('DELETE', path`/bolm/messages/${message}`, undefined, { org })),

  // Without a thread the request has no body and concerns the whole channel. Undefined means that
  // the answer had no count, so the caller shouldn't take it for 0.
  markRead: async (channel: string, threadRootId?: string | null) =>
    unreadCount(
      await api.req(
        'POST',
        path`/bolm/channels/${channel}/read`,
        threadRootId ? { thread_root_id: threadRootId } : undefined,
      ),
    ),
  markUnread: async (message: string) => api.req<UnreadMark>('POST', path`/bolm/messages/${message}/unread`),
  // Unlike in `markRead`, a missing count becomes 0 here.
  unreadConversations: async () => unreadCount(await api.req('GET', '/bolm/unread')) ?? 0,
  // No reader is passed, so nothing here checks that the rows match `ContextUnreadRow`.
  listContextUnread: async () =>
    listOf<ContextUnreadRow>(await api.req('GET', '/bolm/contexts/unread'), 'contexts'),

  resetConversation: async (channel: string, part: ConversationPart = {}) =>
    api.req('POST', path`/bolm/channels/${channel}/reset`, partBody(part)),
  compactConversation: async (channel: string, part: ConversationPart = {}) =>
    api.req('POST', path`/bolm/channels/${channel}/compact`, partBody(part), LONG_TIMEOUT),
  getConversationContext: async (channel: string, threadRootId?: string | null) => {
    // The query is encoded by `query` and appended after the `path` template, which would encode
    // its separators. For 'r r' the request ends in `/context?thread_root_id=r+r`.
    const thread = threadRootId ? `?${query({ thread_root_id: threadRootId })}` : '';
    const answer = await api.req('GET', path`/bolm/channels/${channel}/context` + thread);
    return listOf(answer, 'agents', readContextUsage);
  },
  revertTopic: async (topic: string) => api.req('POST', path`/bolm/topics/${topic}/revert`),

  /** Deletes an upload that wasn't sent with a message. */
  deleteAttachment: async (attachment: string): Promise<void> => {
    await api.req('DELETE', path`/bolm/attachments/${attachment}`);
  },
  /** Returns the message without the attachment, or null if the service doesn't send it. */
  deleteSentAttachment: async (attachment: string, org?: string | null) => {
    const answer = await api.req('DELETE', path`/bolm/attachments/${attachment}`, undefined, { org });
    return readMessage(member(answer, 'message')) ?? null;
  },

  tileAction: async (
    tile: string,
    action: string,
    inputs: Record<string, unknown>,
    requestId: string,
    org?: string | null,
  ) => {
    const body = { inputs, request_id: requestId };
    return readTileAnswer(await api.req('POST', path`/bolm/tiles/${tile}/actions/${action}`, body, { org }));
  },
  answerQuestion: async (question: string, answer: object) =>
    api.req<{ answer?: unknown } | undefined>('POST', path`/bolm/questions/${question}/answer`, answer),
});
