import type { Message } from '@/lib/records/messages';
import { isDeletedMessage } from '@/rules/message-rules';
import type { CallTarget } from '../call-target';

interface Place {
  agent_id?: string | null;
  channel_id?: string | null;
  thread_root_id?: string | null;
}

/** `roots`: what the person said in the call. Agents may answer in a thread below it. */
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

/** Notes on the way and special kinds of messages are not read aloud. */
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
