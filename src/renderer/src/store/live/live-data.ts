/*
 * Pairs each live event type with the type of its data and with the reader that turns the raw
 * value into it. `LiveData` is the list both sides share: the mapped type of `readLiveData`
 * demands a reader for each of its keys, so a new event without a reader doesn't compile. Readers
 * made with `record` take the required fields first and the optional ones second. Events typed as
 * `unknown` use `anything`, so code that handles them can't rely on the shape of their data.
 */
import { readAgent, readMailbox, readStatus } from '@/lib/readers/agents';
import { readMcpServer } from '@/lib/readers/mcp-servers';
import { readChannel, readMessage } from '@/lib/readers/messages';
import { readHuman } from '@/lib/readers/people';
import { readPreview } from '@/lib/readers/previews';
import {
  anything,
  exactly,
  flag,
  id,
  list,
  number,
  oneOf,
  or,
  orNull,
  type Reader,
  record,
  text,
} from '@/lib/readers/reader';
import { readRun, readRunStep } from '@/lib/readers/runs';
import type { Agent, AgentStatus } from '@/lib/records/agents';
import type { McpServer } from '@/lib/records/mcp-servers';
import type { Channel, Message, ReadChange } from '@/lib/records/messages';
import type { Human } from '@/lib/records/people';
import type { Preview } from '@/lib/records/previews';
import type { RunInfo, RunStep, Situation } from '@/lib/records/runs';
import type { MailboxReport } from '@/rules/mailboxes';
import type { LabelChange } from '@/store/inbox/labels';
import type { ClearedConversation } from '@/store/inbox/notifications';
import type { NotifyPayload } from '@/store/inbox/notify-words';

/**
 * A conversation: the channel itself, or one thread in it if `thread_root_id` is set. The typing
 * events add the agent to it.
 */
export interface Place {
  channel_id: string;
  /**
   * The reader accepts null as well as a missing field, so both must be treated as the channel
   * itself.
   */
  thread_root_id?: string | null;
}

/** The data of each live event from the service, by event type. */
export interface LiveData {
  'message.created': Message;
  'message.updated': Message;
  'notify.subscribed': unknown;
  'notify.message': NotifyPayload;
  'notify.clear': ClearedConversation;
  'read.changed': ReadChange;
  'channel.created': Channel;
  'channel.updated': Channel;
  'channel.deleted': { id: string };
  'agent.status': { agent_id: string } & AgentStatus;
  'agent.updated': {
    /**
     * Only this field is required. An event may carry the id alone, so code that applies it must
     * tell a missing flag from `false`, or it would change something the event doesn't mention.
     */
    agent_id: string;
    is_active?: boolean;
    suspended?: boolean;
    suspended_reason?: string | null;
  };
  'agent.created': Agent;
  'agent.deleted': { agent_id: string };
  'agent.run': RunInfo;
  'agent.step': RunStep;
  'agent.mailbox': { agent_id: string } & MailboxReport;
  'agent.ssh_key': unknown;
  'agent.typing': Place & { agent_id: string };
  'agent.typing.stop': Place & { agent_id: string };
  'bolm.situation': Situation;
  'labels.changed': LabelChange | null;
  'run_errors.changed': { run_id?: string | null } | null;
  'human.updated': Human;
  'preview.updated': Preview;
  'preview.deleted': Preview;
  'mcp.server': { server?: McpServer; server_id?: string; deleted?: boolean };
  'context.updated': Place;
  'context.reset': Place;
  'board.updated': unknown;
  'memory.changed': unknown;
  'voice.call.ended': { call_id: string };
}

/**
 * Serves as the whole reader for `agent.deleted` and as the first step of `readAgentStatus`.
 */
const readAgentRef = record<{ agent_id: string }>({ agent_id: id }, {});
const readPlace = record<Place>({ channel_id: id }, { thread_root_id: orNull(id) });
/**
 * Lists the fields of `Place` again, so a field added there has to be added both here and in
 * `readPlace`.
 */
const readTyping = record<LiveData['agent.typing']>(
  { agent_id: id, channel_id: id },
  { thread_root_id: orNull(id) },
);

/** Reads the fields of the status from the event itself, which has no separate record for them. */
const readAgentStatus: Reader<LiveData['agent.status']> = (value) => {
  const agentRef = readAgentRef(value);
  // Reads from the result of the first reader, not from the raw value. This relies on
  // `readAgentRef` passing on fields that it doesn't name.
  const status = readStatus(agentRef);
  // If either reader gives nothing, neither does this one, and the event is ignored. The id comes
  // after the spread, so that a field of the same name in the status can't replace it.
  return agentRef && status && { ...status, agent_id: agentRef.agent_id };
};

/**
 * The name is required but the id may be null, so code that looks up the author must expect a
 * sender without an id.
 */
const readSender = record<NotifyPayload['author']>({ id: orNull(id), name: text }, { image: orNull(text) });

/**
 * An unreadable author doesn't cost the person the notification: `or` supplies one with a null id
 * and an empty name. `reason` accepts any text, because `notifyHead` falls back to the name for
 * reasons it has no text for. The optional fields may be missing as well: with no draft, text or
 * attachments, `notifyBody` takes the attachment count as 0 and ends at its `wrote` text.
 */
const readNotification = record<NotifyPayload>(
  { reason: text, message_id: id, channel_id: id, author: or(readSender, { id: null, name: '' }) },
  {
    thread_root_id: orNull(id),
    org_id: orNull(id),
    org_name: orNull(text),
    channel: orNull(record({ kind: oneOf<Channel['kind']>('channel', 'dm'), name: text }, {})),
    text: orNull(text),
    attachments: number,
    mail_draft: orNull(record({}, { to: orNull(list(text)), subject: orNull(text) })),
    badge: exactly('number'),
  },
);

/** The reader for the data of each event. An event without its required fields is ignored. */
export const readLiveData: { [Type in keyof LiveData]: Reader<LiveData[Type]> } = {
  'message.created': readMessage,
  'message.updated': readMessage,
  'notify.subscribed': anything,
  'notify.message': readNotification,
  'notify.clear': record<ClearedConversation>(
    {},
    { channel_id: id, thread_root_id: orNull(id), badge: exactly('number') },
  ),
  'read.changed': record<ReadChange>(
    { channel_id: id, unread_count: number },
    { thread_root_id: orNull(id), last_read_at: text, org_id: orNull(id), badge: exactly('number') },
  ),
  'channel.created': readChannel.partial,
  'channel.updated': readChannel.partial,
  'channel.deleted': record<LiveData['channel.deleted']>({ id }, {}),
  'agent.status': readAgentStatus,
  'agent.updated': record<LiveData['agent.updated']>(
    { agent_id: id },
    { is_active: exactly('boolean'), suspended: exactly('boolean'), suspended_reason: orNull(text) },
  ),
  'agent.created': readAgent,
  'agent.deleted': readAgentRef,
  'agent.run': readRun.partial,
  'agent.step': readRunStep,
  'agent.mailbox': record<LiveData['agent.mailbox']>(
    { agent_id: id },
    { mailboxes: orNull(list(readMailbox)), mailbox: orNull(readMailbox) },
  ),
  'agent.ssh_key': anything,
  'agent.typing': readTyping,
  'agent.typing.stop': readTyping,
  'bolm.situation': record<Situation>({ message_id: id, updated_at: text }, {}),
  'labels.changed': orNull(record<LabelChange>({}, { from: list(text), label: orNull(text) })),
  'run_errors.changed': orNull(record<{ run_id?: string | null }>({}, { run_id: orNull(id) })),
  'human.updated': readHuman.partial,
  'preview.updated': readPreview.partial,
  'preview.deleted': readPreview.partial,
  'mcp.server': record<LiveData['mcp.server']>({}, { server: readMcpServer, server_id: id, deleted: flag }),
  'context.updated': readPlace,
  'context.reset': readPlace,
  'board.updated': anything,
  'memory.changed': anything,
  'voice.call.ended': record<LiveData['voice.call.ended']>({ call_id: id }, {}),
};
