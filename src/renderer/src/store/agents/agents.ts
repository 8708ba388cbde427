import { orGone, toApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import { clearStopRequested, markStopRequested } from '@/lib/stop-requests';
import { changeChannels, patchById } from '@/store/conversations/channel-list';
import { deletingChannels, hasAgent, removeChannels } from '@/store/conversations/channels';
import { type Change, Journal } from '@/store/journal';
import { columnHasEdits } from '@/store/place/column-form';
import { counters, getApi, getBridge, getState, setState } from '../state';
import { homeOf } from './overlay-agents';
import { withoutTyping } from './typing';

/** The built-in agent that helps to set up the workspace. */
export const isGuideAgent = (agent: Pick<Agent, 'kind'>): boolean => agent.kind === 'guide';
export const withoutGuide = (agents: Agent[]): Agent[] => agents.filter((agent) => !isGuideAgent(agent));
export const findGuideAgent = (agents: readonly Agent[]): Agent | undefined => agents.find(isGuideAgent);

/** The guide, while the setup is not finished. */
export function pendingGuideAgent(agents: Agent[]): Agent | undefined {
  const guide = findGuideAgent(agents);
  return guide?.setup_done === true ? undefined : guide;
}

/** The service goes on telling what an agent did last; one that is switched off does nothing. */
export function asSleepingIfInactive(agent: Agent): Agent {
  if (agent.is_active || agent.status.state === 'sleeping') return agent;
  return { ...agent, status: { ...agent.status, state: 'sleeping', current_activity: null } };
}

const journal = new Journal('agents');

/** Every change of the list goes through here, so that late answers can't undo it. */
export const changeAgents = (change: Change<Agent[]>): void => journal.change(change);

export const patchAgent = (agentId: string, patch: (agent: Agent) => Partial<Agent>): void =>
  changeAgents((agents) =>
    patchById(agents, agentId, (agent) => asSleepingIfInactive({ ...agent, ...patch(agent) })),
  );

/** For an agent that was just made, in case the service's list doesn't have it yet. */
export const addMissingAgent = (agent: Agent): void =>
  changeAgents((agents) => (agents.some(({ id }) => id === agent.id) ? agents : [...agents, agent]));

let lastAsked = 0;
let lastAnswered = 0;

/** Fails with the request. */
export async function loadAgents(): Promise<void> {
  const asked = ++lastAsked;
  const generation = counters.loadGeneration;
  const meanwhile = journal.begin();
  try {
    const answer = await getApi()!.listAgents();
    if (asked < lastAnswered || generation !== counters.loadGeneration) return;
    lastAnswered = asked;
    const agents = meanwhile.over(answer.map(asSleepingIfInactive));
    const listed = new Set(agents.map((agent) => agent.id));
    for (const { id } of getState().agents) if (!listed.has(id)) removeAgentLocally(id);
    setState({ agents });
  } finally {
    meanwhile.end();
  }
}

export const reloadAgents = (): Promise<void> => loadAgents().catch(() => {});

/** Without an answer the change may hold all the same: nobody may take an agent for more harmless than it is. */
export function showAgentsAfter(failure: unknown): void {
  if (!toApiError(failure).refused) void reloadAgents();
}

export const setAgentActive = (agentId: string, active: boolean): void =>
  patchAgent(agentId, ({ status }) => {
    const awake = status.state === 'sleeping' ? 'idle' : status.state;
    return { is_active: active, status: { ...status, state: active ? awake : 'sleeping' } };
  });

export const setAgentSuspendedReason = (agentId: string, reason: string | null): void =>
  patchAgent(agentId, () => ({ suspended_reason: reason }));

/**
 * This computer ends at once what it does for the agent, however long the service takes. Only the service's no lets the
 * run go on: without an answer nobody has taken the person's word back.
 */
async function stoppingHere<T>(agentId: string, stop: () => Promise<T>): Promise<T> {
  const runId = getState().agents.find(({ id }) => id === agentId)?.status.current_run_id ?? null;
  const tell = (status: string) => getBridge()?.overlay?.run({ agentId, runId, status });
  tell('stopping');
  try {
    return await stop();
  } catch (failure) {
    if (toApiError(failure).refused) tell('stop-refused');
    throw failure;
  }
}

export async function toggleAgentActive(agentId: string, active: boolean): Promise<void> {
  const before = getState().agents.find((agent) => agent.id === agentId)?.is_active;
  setAgentActive(agentId, active);
  try {
    const toggle = () => getApi()!.updateAgent(agentId, { is_active: active });
    await (active ? toggle() : stoppingHere(agentId, toggle));
  } catch (failure) {
    if (typeof before === 'boolean') setAgentActive(agentId, before);
    // The state before may itself have been a switch that was refused.
    void reloadAgents();
    throw failure;
  }
}

/** Shown as stopped at once; the service confirms with the end of the run. */
export async function requestAgentStop(agentId: string): Promise<void> {
  markStopRequested(agentId);
  try {
    await stoppingHere(agentId, () => getApi()!.stopAgent(agentId, homeOf(agentId)));
  } catch (failure) {
    clearStopRequested(agentId);
    throw failure;
  }
}

/** They go with the agent. */
const conversationsOf = (agentId: string): string[] =>
  getState()
    .channels.filter((channel) => channel.kind === 'dm' && hasAgent(channel, agentId))
    .map(({ id }) => id);

/** `org` is the agent's own context, for whoever may have gone to another one meanwhile. */
export const removeAgent = (agentId: string, org?: string | null): Promise<void> =>
  deletingChannels(conversationsOf(agentId), async () => {
    await stoppingHere(agentId, () => getApi()!.deleteAgent(agentId, org).catch(orGone));
    removeAgentLocally(agentId);
  });

/** The agent is gone, and everything that hangs on it. */
export function removeAgentLocally(agentId: string): void {
  const { agents, channels } = getState();
  changeAgents((list) => list.filter((agent) => agent.id !== agentId));
  if (!agents.some(({ id }) => id === agentId) && !channels.some((channel) => hasAgent(channel, agentId)))
    return;
  const conversations = conversationsOf(agentId);
  changeChannels((list) =>
    list.map((channel) =>
      hasAgent(channel, agentId)
        ? {
            ...channel,
            members: channel.members.filter(({ type, id }) => type !== 'agent' || id !== agentId),
          }
        : channel,
    ),
  );
  setState((state) => ({
    activity: Object.fromEntries(
      Object.entries(state.activity).filter(([key]) => key !== agentId && !key.startsWith(`${agentId}:`)),
    ),
    typing: withoutTyping(state.typing, agentId),
    ...(state.profileAgentId === agentId && { profileAgentId: null }),
    ...(state.activityAgentId === agentId && { activityAgentId: null }),
    // Whoever writes in its column leaves it themselves.
    ...(state.agentCol?.kind === 'agent' &&
      state.agentCol.id === agentId &&
      !columnHasEdits() && { agentCol: null }),
    panelBack: state.panelBack.filter(
      ({ kind, id }) => id !== agentId || (kind !== 'profile' && kind !== 'activity'),
    ),
  }));
  removeChannels(conversations);
}
