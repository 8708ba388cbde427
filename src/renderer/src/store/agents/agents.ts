import { throwUnlessGone, toApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import { clearStopRequested, markStopRequested } from '@/lib/stop-requests';
import { changeChannels, patchById } from '@/store/conversations/channel-list';
import { deletingChannels, hasAgent, removeChannels } from '@/store/conversations/channels';
import { type Change, Journal } from '@/store/journal';
import { columnHasEdits } from '@/store/place/column-form';
import { counters, getApi, getBridge, getState, setState } from '../state';
import { contextOfAgent } from './overlay-agents';
import { withoutTyping } from './typing';

/** The built-in agent that helps to set up the workspace. */
export const isGuideAgent = (agent: Pick<Agent, 'kind'>): boolean => agent.kind === 'guide';
export const withoutGuide = (agents: Agent[]): Agent[] => agents.filter((agent) => !isGuideAgent(agent));
export const findGuideAgent = (agents: readonly Agent[]): Agent | undefined => agents.find(isGuideAgent);

/** Returns the guide until the setup is finished. */
export function pendingGuideAgent(agents: Agent[]): Agent | undefined {
  const guide = findGuideAgent(agents);
  return guide?.setup_done === true ? undefined : guide;
}

/** Shows an inactive agent as sleeping, because the service keeps reporting what it did last. */
export function asSleepingIfInactive(agent: Agent): Agent {
  if (agent.is_active || agent.status.state === 'sleeping') return agent;
  return { ...agent, status: { ...agent.status, state: 'sleeping', current_activity: null } };
}

const journal = new Journal('agents');

/** All changes to the list must use this function, so that a late response can't undo them. */
export const changeAgents = (change: Change<Agent[]>): void => journal.change(change);

export const patchAgent = (agentId: string, patch: (agent: Agent) => Partial<Agent>): void =>
  changeAgents((agents) =>
    patchById(agents, agentId, (agent) => asSleepingIfInactive({ ...agent, ...patch(agent) })),
  );

/** Adds an agent that was just created, in case the service's list doesn't contain it yet. */
export const addMissingAgent = (agent: Agent): void =>
  changeAgents((agents) => (agents.some(({ id }) => id === agent.id) ? agents : [...agents, agent]));

let lastAsked = 0;
let lastAnswered = 0;

/** Throws if the request fails. */
export async function loadAgents(): Promise<void> {
  const asked = ++lastAsked;
  const generation = counters.loadGeneration;
  const recorded = journal.begin();
  try {
    const answer = await getApi()!.listAgents();
    if (asked < lastAnswered || generation !== counters.loadGeneration) return;
    lastAnswered = asked;
    setState({ agents: recorded.over(answer.map(asSleepingIfInactive)) });
  } finally {
    recorded.end();
  }
}

export const reloadAgents = (): Promise<void> => loadAgents().catch(() => {});

/**
 * Reloads the agents after a failed change, unless the service refused it. The change may have been made, and an agent
 * must never appear to have fewer permissions than it has.
 */
export function reloadAgentsAfterFailure(failure: unknown): void {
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
 * Immediately stops what the agent does on this computer, without waiting for the service. If the service refuses to
 * stop the run, the agent can continue here. If there is no response, it can't.
 */
async function stoppingHere<T>(agentId: string, stop: () => Promise<T>): Promise<T> {
  const runId = getState().agents.find(({ id }) => id === agentId)?.status.current_run_id ?? null;
  const report = (status: string) => getBridge()?.overlay?.run({ agentId, runId, status });
  report('stopping');
  try {
    return await stop();
  } catch (failure) {
    if (toApiError(failure).refused) report('stop-refused');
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
    // Reloads the agents, because `before` may itself come from an earlier change that the service refused.
    void reloadAgents();
    throw failure;
  }
}

/** Shows the agent as stopped immediately. The service confirms it later by reporting the end of the run. */
export async function requestAgentStop(agentId: string): Promise<void> {
  markStopRequested(agentId);
  try {
    await stoppingHere(agentId, () => getApi()!.stopAgent(agentId, contextOfAgent(agentId)));
  } catch (failure) {
    clearStopRequested(agentId);
    throw failure;
  }
}

/** Returns the agent's direct conversations, which are deleted together with the agent. */
const conversationsOf = (agentId: string): string[] =>
  getState()
    .channels.filter((channel) => channel.kind === 'dm' && hasAgent(channel, agentId))
    .map(({ id }) => id);

/** `org` is the agent's own context. The person may have switched to another one since. */
export const removeAgent = (agentId: string, org?: string | null): Promise<void> =>
  deletingChannels(conversationsOf(agentId), async () => {
    await stoppingHere(agentId, () => getApi()!.deleteAgent(agentId, org).catch(throwUnlessGone));
    removeAgentLocally(agentId);
  });

/** Removes the agent and everything that belongs to it from the state. */
export function removeAgentLocally(agentId: string): void {
  changeAgents((list) => list.filter((agent) => agent.id !== agentId));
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
    // If the agent's column has unsaved edits, it stays open until the person closes it.
    ...(state.agentCol?.kind === 'agent' &&
      state.agentCol.id === agentId &&
      !columnHasEdits() && { agentCol: null }),
    panelBack: state.panelBack.filter(
      ({ kind, id }) => id !== agentId || (kind !== 'profile' && kind !== 'activity'),
    ),
  }));
  removeChannels(conversations);
}
