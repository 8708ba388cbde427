import type { ApiClient } from '@/lib/api/api-client';
import { asSleepingIfInactive, removeAgentLocally } from './agents';
import { removeChannels, sortChannels } from './channels';
import { withChangesSince } from './late-answers';
import { counters, getApi, getState, setState } from './state';
import { readVisibleChannel } from './window-focus';

const RETRY_DELAY_MS = 200;

let lastCatchUp = 0;

/**
 * Loads what live events would have told while the socket was away. Others arrive meanwhile, and none of them
 * may be lost. False when it failed, or when it was overtaken.
 */
export async function catchUpRecords(): Promise<boolean> {
  const api = getApi();
  if (!api) return false;
  const catchUp = ++lastCatchUp;
  const generation = counters.loadGeneration;
  const overtaken = () => catchUp !== lastCatchUp || generation !== counters.loadGeneration;
  const before = getState();
  try {
    const [profile, agents, humans] = await Promise.all([
      api.getProfile(),
      api.listAgents(),
      api.listHumans(),
      catchUpChannels(api, overtaken),
    ]);
    if (overtaken()) return false;
    const me = profile.user.id;
    const people = humans.map((human) => ({ ...human, is_me: human.user_id === me }));
    const now = getState();
    const listed = new Set(agents.map((agent) => agent.id));
    const gone = before.agents.filter((agent) => !listed.has(agent.id));
    setState({
      profile,
      agents: withChangesSince(agents, before.agents, now.agents, (agent) => agent.id).map(
        asSleepingIfInactive,
      ),
      humans: withChangesSince(people, before.humans, now.humans, (human) => human.user_id),
    });
    for (const agent of gone) removeAgentLocally(agent.id);
  } catch {
    return false;
  }
  readVisibleChannel();
  return true;
}

/**
 * A live message adds to a channel's count, which is of no use while the count itself is outdated: a channel
 * that changed while its answer was on the way is asked for once more.
 */
async function catchUpChannels(
  api: ApiClient,
  overtaken: () => boolean,
  outdated = new Set(getState().channels.map((channel) => channel.id)),
): Promise<void> {
  const before = new Map(getState().channels.map((channel) => [channel.id, channel]));
  const answer = await api.listChannels();
  if (overtaken()) return;
  const now = new Map(getState().channels.map((channel) => [channel.id, channel]));
  const untouched = (id: string) => before.get(id) === now.get(id);
  const listed = new Set(answer.map((channel) => channel.id));
  setState(({ channels }) => ({
    channels: sortChannels([
      ...answer.flatMap((channel) => (untouched(channel.id) ? channel : (now.get(channel.id) ?? []))),
      ...channels.filter((channel) => !listed.has(channel.id)),
    ]),
  }));
  removeChannels([...now.keys()].filter((id) => !listed.has(id) && untouched(id)));
  const again = new Set([...outdated].filter((id) => now.has(id) && !untouched(id)));
  if (again.size === 0) return;
  setTimeout(() => {
    if (!overtaken()) catchUpChannels(api, overtaken, again).catch(() => {});
  }, RETRY_DELAY_MS);
}
