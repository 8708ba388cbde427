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

/** Known agents who wrote in a thread, in the order of their first word there. */
function threadWriters({ agents, threads }: State, rootId: string): string[] {
  const writers = threads[rootId]?.items.flatMap(({ author }) =>
    author.type === 'agent' && findAgent(agents, author.id) ? author.id! : [],
  );
  return [...new Set(writers)];
}

/** Who takes part. `joined`: agents that came to work in a thread since the call began. */
export function callAgents(state: State, target: CallTarget, joined: ReadonlySet<string>): Agent[] {
  const members = channelAgents(state.agents, callChannel(state, target));
  if (target.kind === 'dm') return members.filter(({ id }) => id === target.agentId);
  if (target.kind === 'meeting') return members;
  const ids = new Set([...threadWriters(state, target.rootId), ...joined]);
  return [...ids].flatMap((id) => findAgent(state.agents, id) ?? []);
}

export const isGroupCall = (target: CallTarget, speakers: readonly Agent[]): boolean =>
  target.kind === 'meeting' || (target.kind === 'thread' && speakers.length > 1);

/** The one agent whom the person speaks with, where there is one. */
export function focusAgent(state: State, target: CallTarget, speakerId: string | null): Agent | null {
  if (target.kind === 'meeting') return null;
  const [first] = channelAgents(state.agents, callChannel(state, target));
  const lastWriter = () =>
    target.kind === 'thread' &&
    state.threads[target.rootId]?.items.findLast(({ author }) => author.type === 'agent')?.author.id;
  const id = target.kind === 'dm' ? target.agentId : speakerId || lastWriter() || null;
  return findAgent(state.agents, id) ?? first ?? null;
}
