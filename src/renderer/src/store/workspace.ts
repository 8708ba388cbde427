/*
 * Loads the workspace of the signed-in person and keeps it connected. Profile and organisations
 * come first, because they decide the context under which agents, channels and people are then
 * requested. With these the start view is chosen, the socket is opened and the slower extras are
 * fetched without waiting. Each load takes a new number from a shared counter and gives up after a
 * wait if a newer one has begun. The connection handler may start a load again after a drop, and
 * so does a reset when the service refuses the current organisation.
 */
import type { ApiClient } from '@/lib/api/api-client';
import { toApiError } from '@/lib/api/api-error';
import { isGeneralChannelName } from '@/lib/channel-names';
import { asSleepingIfInactive, findGuideAgent, withoutGuide } from './agents';
import { refreshBadge } from './badge';
import { reloadBoardCards } from './board';
import { findAgentDm, openChannel, sortChannels } from './channels';
import { disconnect, keepSocket } from './connection';
import {
  applyContext,
  chooseContext,
  clearStoredContext,
  contextKey,
  profileOrgId,
  readStoredContext,
  storeContext,
} from './context';
import { refreshContextUnread } from './context-unread';
import { hasDeferred, workspaceSettled, workspaceUnsettled } from './deferred';
import { recheckEmailOnSocketLoss } from './email-gate';
import { markMe, syncTimeZone } from './humans';
import { holdLastView, readLastView, resolveLastView, restoreThread, type StartView } from './last-view';
import { handleLiveEvent } from './live-events';
import { loadMcpServers } from './mcp-servers';
import { loadLatestMessages } from './message-loading';
import { loadModuleRegistry } from './modules';
import { clearNotifySubscription } from './notifications';
import { reloadOrgs } from './org-list';
import { openMainView } from './panels';
import type { Agent, Channel, Org, Profile } from './records';
import { resyncWorkspace } from './resync';
import { loadRunErrors } from './runs';
import { loadClaudeStatus, loadCodexStatus } from './runtimes';
import { socketGreeting } from './socket-greeting';
import { counters, getApi, getBridge, getState, INITIAL_LOAD_STATE, setState } from './state';
import { loadThreadList } from './thread-inbox';
import type { ConnState } from './types';

/**
 * True until a load has picked its start view. Only such a first load may bring back open
 * settings.
 */
let firstLoad = true;
/** The organisation that has just refused the person: not to be chosen again by the load that follows. */
let refusedOrgId: string | null = null;

export const expectFirstLoad = () => {
  firstLoad = true;
};

const settledValue = <T>(result: PromiseSettledResult<T>) =>
  result.status === 'fulfilled' ? result.value : null;
const failure = (result: PromiseSettledResult<unknown>) =>
  result.status === 'rejected' ? toApiError(result.reason) : null;

/** The guide greets a newcomer: while it is the only agent, its unread conversation comes first. */
function unreadGuideConversation(agents: Agent[], channels: Channel[]): Channel | undefined {
  // Any other agent means that the person is no newcomer, and the guide loses its precedence.
  const guide = findGuideAgent(agents);
  if (!guide || withoutGuide(agents).length > 0) return undefined;
  const conversation = findAgentDm(channels, guide.id);
  return conversation && conversation.unread_count > 0 ? conversation : undefined;
}

/** Without a profile (a passing failure) the requests still go out under the client's own context. */
function clientContext(api: ApiClient): string | null {
  const value = api.contextHeaderValue();
  return value === undefined || value === 'personal' ? null : value;
}

function chooseOwnContext(profile: Profile, orgs: Org[] | null): string | null {
  const userId = profile.user.id;
  const stored = readStoredContext(userId);
  const own = profileOrgId(profile);
  // The refused organisation is taken out of all three sources, or it could come back through
  // another one. Testing `stored` first lets a stored null through, which would otherwise equal
  // the idle refusedOrgId.
  const contextOrgId = chooseContext(
    stored && stored === refusedOrgId ? undefined : stored,
    own === refusedOrgId ? null : own,
    orgs ? orgs.map((org) => org.id).filter((id) => id !== refusedOrgId) : null,
  );
  storeContext(userId, contextOrgId);
  applyContext(contextOrgId);
  return contextOrgId;
}

/** Where the person finds themselves after a load: where they left off, unless someone called them elsewhere. */
function startViewFor(userId: string | undefined, agents: Agent[], channels: Channel[]): StartView {
  const greeting = unreadGuideConversation(agents, channels);
  const fallback = greeting ?? channels.find((c) => c.kind === 'channel' && isGeneralChannelName(c.name));
  // A deferred request or an unread greeting outranks the saved view, which then isn't even read.
  const called = hasDeferred();
  const restores = userId && !greeting && !called && channels.length > 0;
  const saved = restores ? readLastView(userId, contextKey(getState().contextOrgId)) : null;
  const start = resolveLastView(saved, channels, fallback?.id ?? null);
  const settings = firstLoad && !called ? start.settings : null;
  firstLoad = false;
  return { ...start, settings };
}

export async function loadWorkspace(): Promise<void> {
  const api = getApi();
  if (getState().phase === 'unverified' || !api) return;
  // With the counter at 4 this load becomes 5. A second call makes it 6, and this one stops at its
  // next check without touching the state.
  const generation = ++counters.loadGeneration;
  const overtaken = () => generation !== counters.loadGeneration;
  workspaceUnsettled();
  disconnect();
  setState(INITIAL_LOAD_STATE);

  const [profileResult, orgsResult] = await Promise.allSettled([api.getProfile(), api.listOrgs()]);
  if (overtaken()) return;
  // Only a failed login ends the load here. After other failures it goes on with whatever did
  // arrive.
  if (failure(profileResult)?.isAuth) {
    void getBridge()?.logout();
    return;
  }
  const profile = settledValue(profileResult);
  const orgs = settledValue(orgsResult);
  const contextOrgId = profile ? chooseOwnContext(profile, orgs) : clientContext(api);
  // A passing failure takes away neither the person's name nor the way to their other organisations.
  setState({ ...(profile && { profile }), ...(orgs && { orgs }), contextOrgId });
  void loadModuleRegistry();
  void loadMcpServers();

  // These wait for the step above, since the context has to be settled before they go out.
  const [agentsResult, channelsResult, humansResult] = await Promise.allSettled([
    api.listAgents(),
    api.listChannels(),
    api.listHumans(),
  ]);
  if (overtaken()) return;
  const agents = (settledValue(agentsResult) ?? []).map(asSleepingIfInactive);
  setState({ humans: (settledValue(humansResult) ?? []).map(markMe) });
  void syncTimeZone();
  const channels = sortChannels(settledValue(channelsResult) ?? []);
  // A failed list of people isn't reported as a load error; the list is just empty.
  const loadError = failure(channelsResult) ?? failure(agentsResult);

  const start = startViewFor(getState().profile?.user.id, agents, channels);
  if (start.thread) holdLastView();
  setState({
    agents,
    channels,
    loadError,
    loading: false,
    ...(start.settings && { settingsRestore: start.settings }),
  });

  if (start.channelId) {
    // Nobody has seen anything yet while the window is hidden or behind others.
    openChannel(start.channelId, { markRead: getState().focused });
    if (start.view !== 'channel') openMainView(start.view);
  }
  if (start.thread) void restoreThread(start.thread, generation);
  workspaceSettled();

  if (!loadError?.isAuth) {
    // People are left out of this too: only profile, organisations, agents and channels decide
    // whether a reconnect can catch up or has to load everything again.
    const whole = profile !== null && orgs !== null && !loadError;
    keepSocket(
      api.connect(handleLiveEvent, onConnection(whole), socketGreeting, {
        // Once a newer load has begun, the connection of this one must not be tried again.
        retry: () => !overtaken(),
      }),
    );
  }
  // None of these is awaited, so the returned promise settles while they may still be running.
  void refreshContextUnread();
  void refreshBadge();
  void loadThreadList();
  void loadRunErrors();
  void reloadBoardCards();
  void loadClaudeStatus();
  void loadCodexStatus();
}

/** `whole`: the load before it brought everything. Else there is nothing that could be caught up. */
function onConnection(whole: boolean): (conn: ConnState) => void {
  // Belongs to one connection and stays set through any states between "offline" and "live". This
  // tells a reconnect from the first time the connection is up.
  let dropped = false;
  return (conn) => {
    if (conn !== 'live') clearNotifySubscription();
    setState({ conn });
    if (conn === 'offline') {
      dropped = true;
      void recheckEmailOnSocketLoss();
    } else if (conn === 'live' && dropped) {
      dropped = false;
      // The new load opens a connection of its own, so there is nothing left to do in this one.
      if (!whole) {
        void loadWorkspace();
        return;
      }
      void resyncWorkspace();
      void refreshBadge();
    } else if (conn === 'live') {
      // What was written between the answers of the load and this moment came with neither.
      const { activeChannelId, lists } = getState();
      // A list that is loading will be up to date anyway, and one with newer messages beyond its
      // end would get a gap if the latest were added.
      const list = activeChannelId && lists[activeChannelId];
      if (list && !list.loading && !list.hasNewer) void loadLatestMessages(activeChannelId);
    }
  };
}

/**
 * Several requests can be refused at about the same time; only the first may start a reset.
 */
let resetting = false;

/** The service forbids the current organisation: choose the context anew, without it. */
export async function resetToPersonalContext(): Promise<void> {
  const { phase, profile, contextOrgId } = getState();
  if (resetting || phase !== 'ready') return;
  resetting = true;
  // Set before the loads below, as chooseOwnContext reads it during loadWorkspace.
  refusedOrgId = contextOrgId;
  try {
    if (profile) clearStoredContext(profile.user.id);
    getApi()?.setContext(undefined);
    await reloadOrgs();
    await loadWorkspace();
  } finally {
    // Also runs when a load fails. Otherwise no later reset could start, and the organisation
    // would stay excluded for good.
    resetting = false;
    refusedOrgId = null;
  }
}
