import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import type { AppState } from '@/store/types';
import { findAgent } from '@/ui/people';
import type { CallTarget } from '../call-target';

type State = Pick<AppState, 'agents' | 'channels' | 'threads'>;

export const channelAgents = (agents: readonly Agent[], channel: Channel | undefined): Agent[] =>
  (channel?.members ?? []).flatMap(({ type, id }) => (type === 'agent' ? (findAgent(agents, id) ?? []) : []));

export const callChannel = ({ channels }: State, { channelId }: CallTarget): Channel | undefined =>
  channels.find(({ id }) => id === channelId);

/** Returns the ids of the agents that wrote in a thread, in the order of their first messages. */
function threadWriters({ agents, threads }: State, rootId: string): string[] {
  const writers = threads[rootId]?.items.flatMap(({ author }) =>
    author.type === 'agent' && findAgent(agents, author.id) ? author.id! : [],
  );
  return [...new Set(writers)];
}

/** Returns the agents that take part in a call. `joined` are those that began to work in its thread during the call. */
export function callAgents(state: State, target: CallTarget, joined: ReadonlySet<string>): Agent[] {
  const members = channelAgents(state.agents, callChannel(state, target));
  if (target.kind === 'dm') return members.filter(({ id }) => id === target.agentId);
  if (target.kind === 'meeting') return members;
  const ids = new Set([...threadWriters(state, target.rootId), ...joined]);
  return [...ids].flatMap((id) => findAgent(state.agents, id) ?? []);
}

export const isGroupCall = (target: CallTarget, speakers: readonly Agent[]): boolean =>
  target.kind === 'meeting' || (target.kind === 'thread' && speakers.length > 1);

/** Returns the agent that the person is talking to, or null in a call with all agents of a channel. */
export function focusAgent(state: State, target: CallTarget, speakerId: string | null): Agent | null {
  if (target.kind === 'meeting') return null;
  const [first] = channelAgents(state.agents, callChannel(state, target));
  const find = (id: string | null | undefined) => findAgent(state.agents, id);
  if (target.kind === 'dm') return find(target.agentId) ?? first ?? null;
  const lastWriter = state.threads[target.rootId]?.items.findLast(
    ({ author }) => author.type === 'agent' && find(author.id),
  );
  return find(speakerId) ?? find(lastWriter?.author.id) ?? first ?? null;
}
