import type { ApiClient } from '@/lib/api/api-client';
import { ApiError, ORG_FORBIDDEN, toApiError, UNREADABLE } from '@/lib/api/api-error';
import { dropEarlyResponses } from '@/lib/api/early-responses';
import type { ConnState } from '@/lib/api/live-socket';
import { backOff } from '@/lib/back-off';
import { isGeneralChannelName } from '@/lib/channel-names';
import { emitPageEvent } from '@/lib/page-events';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import type { Org, Profile } from '@/lib/records/people';
import { asSleepingIfInactive, findGuideAgent, withoutGuide } from '@/store/agents/agents';
import { markMe } from '@/store/agents/humans';
import { loadMcpServers } from '@/store/agents/mcp-servers';
import { loadModuleRegistry } from '@/store/agents/modules';
import { loadClaudeStatus, loadCodexStatus } from '@/store/agents/runtimes';
import { noteCounted, sortChannels } from '@/store/conversations/channel-list';
import { findAgentDm, openChannel, reloadChannels } from '@/store/conversations/channels';
import {
  holdLastView,
  resolveLastView,
  restoreThread,
  type StartView,
} from '@/store/conversations/last-view';
import { loadLatestMessages } from '@/store/conversations/message-loading';
import { clearNotifySubscription } from '@/store/inbox/notifications';
import { disconnect, keepSocket } from '@/store/live/connection';
import { handleLiveEvent } from '@/store/live/live-events';
import { loadCounts } from '@/store/live/reloads';
import { catchUpAfterLoad, resyncWorkspace } from '@/store/live/resync';
import { socketGreeting } from '@/store/live/socket-greeting';
import {
  applyContext,
  chooseContext,
  clearStoredContext,
  lastOpenView,
  profileOrgId,
  readStoredContext,
  storeContext,
} from '@/store/place/context';
import { preventAutoFocus } from '@/store/place/focus';
import { keepLastPerson, readLastPerson } from '@/store/place/saved-views';
import { openMainView } from '../panels';
import { counters, getApi, getState, INITIAL_LOAD_STATE, setState } from '../state';
import { hasDeferred, workspaceSettled, workspaceUnsettled } from './deferred';
import { recheckEmailOnSocketLoss } from './email-gate';
import { endRefusedSession } from './session-end';

let firstLoad = true;
/** The number of consecutive loads in which the request for the channels or agents failed. */
let failedLoads = 0;
/** The organisation that has just refused the person. The load that follows must not choose it again. */
let refused: { id: string; name?: string } | null = null;

/** Resets this module for a new session. Refusals of the last session don't apply to it. */
export const resetWorkspaceLoading = () => {
  firstLoad = true;
  resetting = false;
  refused = null;
  lastReset = Number.NEGATIVE_INFINITY;
};

const settledValue = <T>(result: PromiseSettledResult<T>) =>
  result.status === 'fulfilled' ? result.value : null;
const failure = (result: PromiseSettledResult<unknown>) =>
  result.status === 'rejected' ? toApiError(result.reason) : null;

/** Returns the guide's conversation if it is unread and there are no other agents yet. New people see it first. */
function unreadGuideConversation(agents: Agent[], channels: Channel[]): Channel | undefined {
  const guide = findGuideAgent(agents);
  if (!guide || withoutGuide(agents).length > 0) return undefined;
  const conversation = findAgentDm(channels, guide.id);
  return conversation && conversation.unread_count > 0 ? conversation : undefined;
}

/** If the profile couldn't be loaded, opens the context that the person last used. */
function resumeContext(api: ApiClient, orgs: Org[] | null): void {
  const person = readLastPerson();
  const stored = person ? readStoredContext(person) : undefined;
  const isOpen = stored === null || !orgs || orgs.some(({ id }) => id === stored);
  if (api.contextHeaderValue() === undefined && stored !== undefined && isOpen) applyContext(stored);
}

function ownContext(profile: Profile, orgs: Org[] | null): string | null {
  const stored = readStoredContext(profile.user.id);
  const own = profileOrgId(profile);
  return chooseContext(
    stored && stored === refused?.id ? undefined : stored,
    own === refused?.id ? null : own,
    orgs ? orgs.map((org) => org.id).filter((id) => id !== refused?.id) : null,
  );
}

/** Enters the person's context. Returns whether they have lost access to the one that they were in. */
function enterOwnContext(profile: Profile, orgs: Org[] | null): boolean {
  const userId = profile.user.id;
  const stored = readStoredContext(userId);
  const contextOrgId = ownContext(profile, orgs);
  storeContext(userId, contextOrgId);
  keepLastPerson(userId);
  applyContext(contextOrgId);
  const before = refused?.id ?? stored;
  const lost = Boolean(before) && before !== contextOrgId;
  // If the organisation refused the person, they were already notified.
  if (lost && !refused) {
    const { name } = getState().orgs.find(({ id }) => id === before) ?? {};
    emitPageEvent('bolm-org-lost', { name });
  }
  return lost;
}

/** Returns the view that opens after a load: the last one, unless the guide or a waiting action comes first. */
function startViewFor(agents: Agent[], channels: Channel[]): StartView {
  const greeting = unreadGuideConversation(agents, channels);
  const fallback = greeting ?? channels.find((c) => c.kind === 'channel' && isGeneralChannelName(c.name));
  const called = hasDeferred();
  const restores = !greeting && !called && channels.length > 0;
  const saved = restores ? lastOpenView() : null;
  const start = resolveLastView(saved, channels, fallback?.id ?? null);
  const settings = firstLoad && !called ? start.settings : null;
  firstLoad = false;
  return { ...start, settings };
}

/** Requests the profile and the organisations, from which the context is then chosen. */
export const askIdentity = (api: ApiClient) => Promise.allSettled([api.getProfile(), api.listOrgs()]);

/** Clears the workspace before another one loads, so that a click on old data can't change the new workspace. */
export function emptyWorkspace(): number {
  workspaceUnsettled();
  disconnect();
  setState(INITIAL_LOAD_STATE);
  return ++counters.loadGeneration;
}

/** Loads the messages of the last channel before the list of channels, because it will probably open again. */
function loadLastChannel(): void {
  const channelId = hasDeferred() ? null : lastOpenView()?.channelId;
  if (channelId) void loadLatestMessages(channelId);
}

/**
 * Loads the workspace and opens its first view. Never throws: a failure is shown instead of the workspace. `identity`
 * is given if the profile and organisations were already requested.
 */
export async function loadWorkspace(identity?: ReturnType<typeof askIdentity>): Promise<void> {
  const load = counters.loadGeneration + 1;
  try {
    await loadEverything(identity);
  } catch (failure) {
    console.error('[bolm]', failure);
    if (load !== counters.loadGeneration) return;
    setState({ loading: false, loadError: new ApiError(UNREADABLE, toApiError(failure).message) });
  }
}

async function loadEverything(identity?: ReturnType<typeof askIdentity>): Promise<void> {
  const api = getApi();
  if (getState().phase === 'unverified' || !api) return;
  const generation = emptyWorkspace();
  const isStale = () => generation !== counters.loadGeneration;

  const [profileResult, orgsResult] = await (identity ?? askIdentity(api));
  if (isStale()) return;
  if (failure(profileResult)?.isAuth) {
    endRefusedSession();
    return;
  }
  const profile = settledValue(profileResult);
  const orgs = settledValue(orgsResult);
  if (!profile || !orgs) {
    // On a dead connection, the other early requests would time out too, so new ones replace them.
    dropEarlyResponses();
    askWhoIsHere(generation);
  }
  const lost = profile !== null && enterOwnContext(profile, orgs);
  if (!profile) resumeContext(api, orgs);
  // If a request failed, the profile and organisations from the last load are kept.
  setState({ ...(profile && { profile }), ...(orgs && { orgs }) });
  void loadModuleRegistry();
  void loadMcpServers();
  loadLastChannel();

  const lists = Promise.allSettled([api.listAgents(), api.listChannels(), api.listHumans()]);
  dropEarlyResponses();
  const [agentsResult, channelsResult, humansResult] = await lists;
  if (isStale()) return;
  const agents = (settledValue(agentsResult) ?? []).map(asSleepingIfInactive);
  setState({ humans: (settledValue(humansResult) ?? []).map(markMe) });
  const channels = sortChannels(settledValue(channelsResult) ?? []);
  noteCounted(channels);
  const loadError = failure(channelsResult) ?? failure(agentsResult);
  failedLoads = loadError ? failedLoads + 1 : 0;

  const start = startViewFor(agents, channels);
  const thread = lost ? null : start.thread;
  if (thread) holdLastView();
  setState({
    agents,
    channels,
    loadError,
    loading: false,
    ...(start.settings && { settingsRestore: start.settings }),
  });

  if (start.channelId) {
    // The person doesn't see the channel while the window has no focus or another view covers it.
    const { focused, settingsOpen } = getState();
    const seen = focused && settingsOpen === null && !start.settings && start.view === 'channel';
    openChannel(start.channelId, { markRead: seen, keepPanel: true });
    if (start.view !== 'channel') openMainView(start.view);
  }
  if (lost) preventAutoFocus();
  if (thread) void restoreThread(thread, generation);
  workspaceSettled();

  void loadClaudeStatus();
  void loadCodexStatus();
  if (loadError?.isAuth || loadError?.orgForbidden) return;
  keepSocket(
    api.connect(handleLiveEvent, onConnection(generation), socketGreeting, {
      retry: () => !isStale() && !api.ended,
    }),
  );
}

/** How long the unread counts wait for the live socket. They are reloaded anyway when it opens. */
const COUNTS_WAIT_MS = 1_000;

function onConnection(generation: number): (conn: ConnState) => void {
  let connected = false;
  let lost = false;
  setTimeout(() => {
    if (!connected && generation === counters.loadGeneration) void loadCounts();
  }, COUNTS_WAIT_MS);
  return (conn) => {
    if (conn !== 'live') clearNotifySubscription();
    setState({ conn });
    if (conn === 'offline') {
      lost = true;
      void recheckEmailOnSocketLoss();
    }
    if (conn !== 'live') return;
    connected = true;
    const { loadError, activeChannelId } = getState();
    // Without the channels, no first view could be opened, so everything is loaded again.
    if (lost && loadError && activeChannelId === null) loadOnceMore(generation);
    else if (lost) void resyncWorkspace();
    else void catchUpAfterLoad();
  };
}

/**
 * Loads the workspace again after an increasing delay. The live socket's own retry delay isn't enough, because each
 * load opens a new socket, which starts with the shortest delay.
 */
function loadOnceMore(generation: number): void {
  setTimeout(
    () => {
      if (generation === counters.loadGeneration) void loadWorkspace();
    },
    backOff(failedLoads, FIRST_ASK_MS / 2, LONGEST_ASK_MS),
  );
}

const FIRST_ASK_MS = 1_000;
const LONGEST_ASK_MS = 300_000;

/**
 * Keeps requesting the profile and organisations after a load that had to continue without them. Without the profile,
 * the person's own messages count as unread and their last view is unknown.
 */
function askWhoIsHere(generation: number, attempt = 0): void {
  const isStale = () => generation !== counters.loadGeneration;
  setTimeout(
    async () => {
      const api = getApi();
      if (isStale() || !api) return;
      const context = api.contextHeaderValue();
      const answers = await Promise.all([api.getProfile(), api.listOrgs()]).catch(() => null);
      if (isStale()) return;
      if (!answers) return askWhoIsHere(generation, attempt + 1);
      const [profile, orgs] = answers;
      const here = context === undefined ? profileOrgId(profile) : getState().contextOrgId;
      if (ownContext(profile, orgs) !== here) return void loadWorkspace(Promise.allSettled(answers));
      enterOwnContext(profile, orgs);
      setState({ profile, orgs });
      setState(({ humans }) => ({ humans: humans.map(markMe) }));
      void reloadChannels();
    },
    backOff(attempt, FIRST_ASK_MS, LONGEST_ASK_MS),
  );
}

let resetting = false;
let lastReset = Number.NEGATIVE_INFINITY;
/** If the service refuses again within this time, the page shows the error instead of trying another context. */
const RESET_PAUSE_MS = 60_000;

/** Loads another context after the service has refused access to the current organisation. */
export async function resetToPersonalContext(): Promise<void> {
  const { phase, profile, contextOrgId, orgs, loadError } = getState();
  if (resetting || phase !== 'ready' || loadError?.orgForbidden) return;
  if (Date.now() - lastReset < RESET_PAUSE_MS) {
    showRefusal();
    return;
  }
  resetting = true;
  refused = orgs.find(({ id }) => id === contextOrgId) ?? (contextOrgId ? { id: contextOrgId } : null);
  // The views are still open at this point, so the notice can offer to copy what the person was writing.
  if (refused) emitPageEvent('bolm-org-lost', refused);
  const api = getApi()!;
  try {
    if (profile) clearStoredContext(profile.user.id);
    api.setContext(undefined);
    const identity = askIdentity(api);
    emptyWorkspace();
    applyContext(null);
    await loadWorkspace(identity);
  } finally {
    if (api === getApi()) {
      resetting = false;
      refused = null;
      lastReset = Date.now();
    }
  }
}

/** Replaces the workspace with the error that the service refused access. The person can then try to load it again. */
function showRefusal(): void {
  counters.loadGeneration++;
  disconnect();
  const loadError = new ApiError(403, 'Forbidden', '/ws/bolm', { code: ORG_FORBIDDEN });
  setState({ ...INITIAL_LOAD_STATE, loading: false, loadError });
}
