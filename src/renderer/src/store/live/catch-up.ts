import { withChangesSince } from '@/lib/late-answers';
import { loadAgents } from '@/store/agents/agents';
import { loadChannels } from '@/store/conversations/channels';
import { counters, getApi, getState, setState } from '../state';

let lastCatchUp = 0;

/**
 * Loads what live events would have told while the socket was away. Others arrive meanwhile, and none of them
 * may be lost. False when it failed, or when it was overtaken.
 */
export async function catchUpRecords(withProfile: boolean): Promise<boolean> {
  const api = getApi();
  if (!api) return false;
  const catchUp = ++lastCatchUp;
  const generation = counters.loadGeneration;
  const overtaken = () => catchUp !== lastCatchUp || generation !== counters.loadGeneration;
  const before = getState();
  // While the person is unknown, the workspace asks by itself: more hangs on the answer.
  const asksWho = withProfile && before.profile !== null;
  try {
    const [profile, orgs, humans] = await Promise.all([
      asksWho ? api.getProfile() : before.profile,
      asksWho ? api.listOrgs() : before.orgs,
      api.listHumans(),
      loadAgents(),
      loadChannels(),
    ]);
    if (overtaken()) return false;
    const me = profile?.user.id;
    const people = humans.map((human) => ({ ...human, is_me: human.user_id === me }));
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
