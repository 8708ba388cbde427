import { withChangesSince } from '@/lib/late-responses';
import { loadAgents, removeAgentLocally } from '@/store/agents/agents';
import { loadChannels } from '@/store/conversations/channels';
import { counters, getApi, getState, setState } from '../state';

let lastCatchUp = 0;

/**
 * Reloads the records that may have changed during a disconnect, and keeps changes that arrive during the requests.
 * Returns false if a request failed or a newer call has begun.
 */
export async function catchUpRecords(withProfile: boolean): Promise<boolean> {
  const api = getApi();
  if (!api) return false;
  const catchUp = ++lastCatchUp;
  const generation = counters.loadGeneration;
  const isStale = () => catchUp !== lastCatchUp || generation !== counters.loadGeneration;
  const before = getState();
  // Until the profile is loaded, the workspace load keeps requesting it, because it also has to choose the context.
  const asksWho = withProfile && before.profile !== null;
  try {
    const [profile, orgs, humans] = await Promise.all([
      asksWho ? api.getProfile() : before.profile,
      asksWho ? api.listOrgs() : before.orgs,
      api.listHumans(),
      loadAgents(),
      loadChannels(),
    ]);
    if (isStale()) return false;
    const me = profile?.user.id;
    const people = humans.map((human) => ({ ...human, is_me: human.user_id === me }));
    const listed = new Set(getState().agents.map((agent) => agent.id));
    for (const { id } of before.agents) if (!listed.has(id)) removeAgentLocally(id);
    const now = getState();
    setState({
      loadError: null,
      ...(profile && { profile }),
      orgs: withChangesSince(orgs, before.orgs, now.orgs, (org) => org.id),
      humans: withChangesSince(people, before.humans, now.humans, (human) => human.user_id),
    });
  } catch {
    return false;
  }
  return true;
}
