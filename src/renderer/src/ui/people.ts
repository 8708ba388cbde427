import { useMemo } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import type { Human, Profile } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { getState, useStore } from '@/store/state';

export interface AgentsIndex {
  agents: readonly Agent[];
  byId: ReadonlyMap<string, Agent>;
  /** The agents by their slugs in lower case. */
  bySlug: ReadonlyMap<string, Agent>;
}

export interface HumansIndex {
  humans: readonly Human[];
  /** The people by their handles in lower case. */
  byHandle: ReadonlyMap<string, Human>;
  byId: ReadonlyMap<string, Human>;
  me: Human | null;
  myHandle: string | null;
}

function indexAgents(agents: readonly Agent[]): AgentsIndex {
  return {
    agents,
    byId: new Map(agents.map((agent) => [agent.id, agent])),
    bySlug: new Map(agents.map((agent) => [agent.slug.toLowerCase(), agent])),
  };
}

function indexHumans(humans: readonly Human[], myId: string | undefined): HumansIndex {
  const byId = new Map(humans.map((human) => [human.user_id, human]));
  const me = (myId && byId.get(myId)) || null;
  return {
    humans,
    byId,
    byHandle: new Map(humans.flatMap((human) => (human.handle ? [[human.handle.toLowerCase(), human]] : []))),
    me,
    myHandle: me?.handle?.toLowerCase() ?? null,
  };
}

/** Caches the last result for the whole page, because every message row needs the same index. */
function latest<A extends unknown[], R>(make: (...args: A) => R): (...args: A) => R {
  let last: { args: A; result: R } | undefined;
  return (...args) => {
    if (!last?.args.every((arg, i) => arg === args[i])) last = { args, result: make(...args) };
    return last.result;
  };
}

const agentsIndex = latest(indexAgents);
const humansIndex = latest(indexHumans);

/** Finds an agent by its id. Uses the cached index, because selectors call this on every change of the store. */
export const findAgent = (agents: readonly Agent[], id: string | null | undefined): Agent | undefined =>
  id ? agentsIndex(agents).byId.get(id) : undefined;

export const useAgentsIndex = (): AgentsIndex => agentsIndex(useStore((state) => state.agents));

export function useHumansIndex(): HumansIndex {
  const humans = useStore((state) => state.humans);
  const myId = useStore((state) => state.profile?.user.id);
  return humansIndex(humans, myId);
}

/** Returns whether an agent or a person can be mentioned by this handle, which must be in lower case. */
export function isKnownHandle(handle: string): boolean {
  const { agents, humans, profile } = getState();
  return agentsIndex(agents).bySlug.has(handle) || humansIndex(humans, profile?.user.id).byHandle.has(handle);
}

/** Returns the agent's id if the channel is a direct message between people and a single agent. */
export function dmAgentId(channel: Pick<Channel, 'kind' | 'members'>): string | null {
  if (channel.kind !== 'dm') return null;
  const agents = channel.members.filter((member) => member.type === 'agent');
  const hasPerson = channel.members.some((member) => member.type === 'user');
  return agents.length === 1 && hasPerson ? (agents[0]?.id ?? null) : null;
}

/** Returns whether the channel is a direct message between agents, without people. */
export const isAgentPairDm = (channel: Pick<Channel, 'kind' | 'members'>): boolean =>
  channel.kind === 'dm' &&
  channel.members.length >= 2 &&
  channel.members.every((member) => member.type === 'agent');

const displayNameOf = (user: Profile['user'] | undefined): string =>
  [user?.firstName, user?.lastName]
    .map((part) => part?.trim())
    .filter(Boolean)
    .join(' ') ||
  user?.email ||
  '';

export function useMyDisplayName(): string {
  const user = useStore((state) => state.profile?.user);
  return useMemo(() => displayNameOf(user), [user]) || translate('org.personal');
}
