import type { Message } from '@/lib/records/messages';
import { isDeletedMessage } from '@/rules/message-rules';
import type { CallTarget } from '../call-target';

interface Place {
  agent_id?: string | null;
  channel_id?: string | null;
  thread_root_id?: string | null;
}

/**
 * Returns whether an agent's run or message belongs to the call. `roots` are the ids of the person's messages in the
 * call, because agents may answer in a thread below them.
 */
export function isRunForCallPlace(
  { agent_id: agentId, channel_id: channelId, thread_root_id: rootId }: Place,
  target: CallTarget,
  roots: ReadonlySet<string>,
): boolean {
  if (!agentId || channelId !== target.channelId) return false;
  if (target.kind === 'thread') return rootId === target.rootId;
  if (target.kind === 'dm' && agentId !== target.agentId) return false;
  return !rootId || roots.has(rootId);
}

/** Returns whether a message is an agent's answer. Progress notes and special kinds of messages aren't read aloud. */
const isAgentReply = (message: Message): boolean =>
  message.author.type === 'agent' &&
  !isDeletedMessage(message) &&
  !message.meta?.progress &&
  !message.meta?.kind;

export const isCallAgentMessage = (
  message: Message,
  target: CallTarget,
  roots: ReadonlySet<string>,
): boolean =>
  isAgentReply(message) && isRunForCallPlace({ ...message, agent_id: message.author.id }, target, roots);
