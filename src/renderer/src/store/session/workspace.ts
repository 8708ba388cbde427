import type { ApiClient } from '@/lib/api/api-client';
import { ApiError, ORG_FORBIDDEN, toApiError, UNREADABLE } from '@/lib/api/api-error';
import { dropEarlyAnswers } from '@/lib/api/early-answers';
import type { ConnState } from '@/lib/api/live-socket';
import { backOff } from '@/lib/back-off';
import { isGeneralChannelName } from '@/lib/channel-names';
import { tellNews } from '@/lib/live-news';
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
import { loadCounts } from '@/store/live/read-anew';
import { catchUpAfterLoad, resyncWorkspace } from '@/store/live/resync';
import { socketGreeting } from '@/store/live/socket-greeting';
import {
  applyContext,
  chooseContext,
  clearStoredContext,
  placeLeft,
  profileOrgId,
  readStoredContext,
  storeContext,
} from '@/store/place/context';
import { leaveCursor } from '@/store/place/late-places';
import { keepLastPerson, readLastPerson } from '@/store/place/saved-views';
import { openMainView } from '../panels';
import { counters, getApi, getState, INITIAL_LOAD_STATE, setState } from '../state';
import { hasDeferred, workspaceSettled, workspaceUnsettled } from './deferred';
import { recheckEmailOnSocketLoss } from './email-gate';
import { endRefusedSession } from './session-end';

let firstLoad = true;
/** In a row. */
let failedLoads = 0;
/** The organisation that has just refused the person: not to be chosen again by the load that follows. */
let refused: { id: string; name?: string } | null = null;

/** What the service has refused to the person before says nothing about this one. */
export const expectFirstLoad = () => {
  firstLoad = true;
  resetting = false;
  refused = null;
  lastReset = Number.NEGATIVE_INFINITY;
};

const settledValue = <T>(result: PromiseSettledResult<T>) =>
  result.status === 'fulfilled' ? result.value : null;
const failure = (result: PromiseSettledResult<unknown>) =>
  result.status === 'rejected' ? toApiError(result.reason) : null;

/** The guide greets a newcomer: while it is the only agent, its unread conversation comes first. */
function unreadGuideConversation(agents: Agent[], channels: Channel[]): Channel | undefined {
  const guide = findGuideAgent(agents);
  if (!guide || withoutGuide(agents).length > 0) return undefined;
  const conversation = findAgentDm(channels, guide.id);
  return conversation && conversation.unread_count > 0 ? conversation : undefined;
}

/** Without a profile (a passing failure) a start goes on in the context where the person left off. */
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

/** Whether the one that the person was in is lost to them. */
function enterOwnContext(profile: Profile, orgs: Org[] | null): boolean {
  const userId = profile.user.id;
  const stored = readStoredContext(userId);
  const contextOrgId = ownContext(profile, orgs);
  storeContext(userId, contextOrgId);
  keepLastPerson(userId);
  applyContext(contextOrgId);
  const before = refused?.id ?? stored;
  const lost = Boolean(before) && before !== contextOrgId;
  // Of one that refused them, the person has heard already.
  if (lost && !refused) {
    const { name } = getState().orgs.find(({ id }) => id === before) ?? {};
    tellNews('bolm-org-lost', { name });
  }
  return lost;
}

/** Where the person finds themselves after a load: where they left off, unless someone called them elsewhere. */
function startViewFor(agents: Agent[], channels: Channel[]): StartView {
  const greeting = unreadGuideConversation(agents, channels);
  const fallback = greeting ?? channels.find((c) => c.kind === 'channel' && isGeneralChannelName(c.name));
  const called = hasDeferred();
  const restores = !greeting && !called && channels.length > 0;
  const saved = restores ? placeLeft() : null;
  const start = resolveLastView(saved, channels, fallback?.id ?? null);
  const settings = firstLoad && !called ? start.settings : null;
  firstLoad = false;
  return { ...start, settings };
}

/** Who the person is and where they belong: asked without a context, which is chosen from the answers. */
export const askIdentity = (api: ApiClient) => Promise.allSettled([api.getProfile(), api.listOrgs()]);

/** What belongs to one context goes before the next begins: a press must not change what nobody has seen. */
export function emptyWorkspace(): number {
  workspaceUnsettled();
  disconnect();
  setState(INITIAL_LOAD_STATE);
  return ++counters.loadGeneration;
}

/** The channel where the person left off will most likely open again: its messages needn't wait for the list. */
function loadLastChannel(): void {
  const channelId = hasDeferred() ? null : placeLeft()?.channelId;
  if (channelId) void loadLatestMessages(channelId);
}

/**
 * `identity`: when it has been asked for already. Never fails: whatever goes wrong is shown in place of the
 * workspace.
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
  const overtaken = () => generation !== counters.loadGeneration;

  const [profileResult, orgsResult] = await (identity ?? askIdentity(api));
  if (overtaken()) return;
  if (failure(profileResult)?.isAuth) {
    endRefusedSession();
    return;
  }
  const profile = settledValue(profileResult);
  const orgs = settledValue(orgsResult);
  if (!profile || !orgs) {
    // On a line that has fallen silent, what was asked along with them would be waited for once more.
    dropEarlyAnswers();
    askWhoIsHere(generation);
  }
  const lost = profile !== null && enterOwnContext(profile, orgs);
  if (!profile) resumeContext(api, orgs);
  // A passing failure takes away neither the person's name nor the way to their other organisations.
  setState({ ...(profile && { profile }), ...(orgs && { orgs }) });
  void loadModuleRegistry();
  void loadMcpServers();
  loadLastChannel();

  const lists = Promise.allSettled([api.listAgents(), api.listChannels(), api.listHumans()]);
  dropEarlyAnswers();
  const [agentsResult, channelsResult, humansResult] = await lists;
  if (overtaken()) return;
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
    // Nobody sees it while the window is hidden or another view covers it.
    const { focused, settingsOpen } = getState();
    const seen = focused && settingsOpen === null && !start.settings && start.view === 'channel';
    openChannel(start.channelId, { markRead: seen });
    if (start.view !== 'channel') openMainView(start.view);
  }
  if (lost) leaveCursor();
  if (thread) void restoreThread(thread, generation);
  workspaceSettled();

  void loadClaudeStatus();
  void loadCodexStatus();
  if (loadError?.isAuth || loadError?.orgForbidden) return;
  keepSocket(
    api.connect(handleLiveEvent, onConnection(generation), socketGreeting, { retry: () => !overtaken() }),
  );
}

/** How long the counts wait for the live socket, which makes them final. */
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
    // The channels failed, so the start view has still to be chosen.
    if (lost && loadError && activeChannelId === null) loadOnceMore(generation);
    else if (lost) void resyncWorkspace();
    else void catchUpAfterLoad();
  };
}

/** Every load brings a new connection: without a pause of its own it would undo that connection's patience. */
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
 * A load whose profile or organisations failed goes on without them. Until the service says who the person is,
 * their own messages count as unread and nobody knows where they left off.
 */
function askWhoIsHere(generation: number, attempt = 0): void {
  const overtaken = () => generation !== counters.loadGeneration;
  setTimeout(
    async () => {
      const api = getApi();
      if (overtaken() || !api) return;
      const context = api.contextHeaderValue();
      const answers = await Promise.all([api.getProfile(), api.listOrgs()]).catch(() => null);
      if (overtaken()) return;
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
/** Refused again so soon, another context won't help: the service has to change its mind first. */
const RESET_PAUSE_MS = 60_000;

/** The service forbids the current organisation: choose the context anew, without it. */
export async function resetToPersonalContext(): Promise<void> {
  const { phase, profile, contextOrgId, orgs, loadError } = getState();
  if (resetting || phase !== 'ready' || loadError?.orgForbidden) return;
  if (Date.now() - lastReset < RESET_PAUSE_MS) {
    showRefusal();
    return;
  }
  resetting = true;
  refused = orgs.find(({ id }) => id === contextOrgId) ?? (contextOrgId ? { id: contextOrgId } : null);
  // While what the person was writing there still stands.
  if (refused) tellNews('bolm-org-lost', refused);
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

/** In place of a workspace that the person may not see; its retry loads everything again. */
function showRefusal(): void {
  counters.loadGeneration++;
  disconnect();
  const loadError = new ApiError(403, 'Forbidden', '/ws/bolm', { code: ORG_FORBIDDEN });
  setState({ ...INITIAL_LOAD_STATE, loading: false, loadError });
}
