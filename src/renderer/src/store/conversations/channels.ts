import { throwUnlessGone } from '@/lib/api/api-error';
import { isGeneralChannelName } from '@/lib/channel-names';
import { coalesced } from '@/lib/coalesced';
import { emitPageEvent } from '@/lib/page-events';
import type { Channel, Message } from '@/lib/records/messages';
import { refreshBadge, scheduleBadgeRefresh } from '@/store/inbox/badge';
import { refreshContextUnread } from '@/store/inbox/context-unread';
import { isBeingRead, keptUnread, markConversationRead } from '@/store/inbox/kept-unread';
import { scheduleThreadInboxReload } from '@/store/inbox/thread-inbox';
import { lastOpenView } from '@/store/place/context';
import { preventAutoFocus, requestComposerFocus, writesElsewhere } from '@/store/place/focus';
import { channelInPlace, visibilityInput, visibleConversation } from '@/store/place/visibility';
import { NO_VIEW, openMainViewId } from '../main-views';
import { withoutCover } from '../panels';
import { counters, getApi, getState, setState } from '../state';
import {
  changeChannel,
  changeChannels,
  channelJournal,
  noteCounted,
  putChannel,
  setUnread,
  sortChannels,
  withUnread,
} from './channel-list';
import { invalidateLoads } from './message-lists';
import { loadLatestMessages, refreshMessages } from './message-loading';

const RELOAD_DELAY_MS = 400;

interface OpenOptions {
  /** False if the channel opens while the person can't see it, for example because the window isn't focused. */
  markRead?: boolean;
  /** Keeps the side panel, even if it covers the channel or is a thread of another one. */
  keepPanel?: boolean;
  /** False if the person only looks something up. If the channel is already open, the focus then stays where it is. */
  toWrite?: boolean;
}

export function openChannel(channelId: string, options: OpenOptions = {}): void {
  const { markRead = true, keepPanel, toWrite = true } = options;
  keptUnread.release(channelId);
  const before = getState();
  const alreadyOpen = before.activeChannelId === channelId && !before.threadsOpen;
  counters.navSeq++;
  setState({
    ...NO_VIEW,
    activeChannelId: channelId,
    awaitedAgentId: null,
    ...(!alreadyOpen && !keepPanel && { openThreadId: null, panelBack: [] }),
    ...(!keepPanel && withoutCover(before)),
  });
  if (toWrite) requestComposerFocus(channelId, null);
  loadShown(channelId);
  if (markRead) readChannel(channelId);
}

function loadShown(channelId: string): void {
  const list = getState().lists[channelId];
  if (!list) void loadLatestMessages(channelId);
  else if (list.stale) void refreshMessages(channelId);
}

function readChannel(channelId: string): void {
  if (!getState().channels.some(({ id, unread_count }) => id === channelId && unread_count > 0)) return;
  setUnread(channelId, 0);
  markConversationRead(channelId);
}

/** Marks the channel in view as read, unless the person marked it as unread. Called when it may have come into view. */
export function markVisibleChannelRead(): void {
  const view = visibleConversation(visibilityInput(getState()));
  if (view?.main && !keptUnread.has(view.channel_id)) readChannel(view.channel_id);
}

/**
 * Notes that a direct conversation is shown beside the board, so that it stays up to date and is marked as read.
 * Returns a function that ends this.
 */
export function showBoardTalk(channelId: string): () => void {
  setState({ boardTalkId: channelId });
  void refreshMessages(channelId);
  markVisibleChannelRead();
  return () => setState(({ boardTalkId }) => (boardTalkId === channelId ? { boardTalkId: null } : {}));
}

// The list of channels

let lastAsked = 0;
let lastAnswered = 0;

/** Throws if the request fails. */
export async function loadChannels(): Promise<void> {
  const asked = ++lastAsked;
  const generation = counters.loadGeneration;
  // The response may still count these channels as unread, because the page is only now reporting that they were read.
  const reads = getState().channels.filter((channel) => isBeingRead(channel.id));
  const recorded = channelJournal.begin();
  try {
    const answer = await getApi()!.listChannels();
    if (asked < lastAnswered || generation !== counters.loadGeneration) return;
    lastAnswered = asked;
    noteCounted(answer);
    const read = reads.reduce((list, { id, unread_count }) => withUnread(list, id, unread_count), answer);
    const channels = sortChannels(recorded.over(read));
    const listed = new Set(channels.map((channel) => channel.id));
    const gone = getState().channels.filter((channel) => !listed.has(channel.id));
    setState({ channels });
    removeChannels(
      gone.map((channel) => channel.id),
      gone,
    );
    // If the workspace was loaded without its channels, none could be opened so far.
    if (getState().loadError) openAnyChannel();
    markVisibleChannelRead();
  } finally {
    recorded.end();
  }
}

export const reloadChannels = (): Promise<void> => loadChannels().catch(() => {});

/** Reloads the channels and unread counts after a short delay, so that several deletions cause only one reload. */
export const scheduleChannelsReload = coalesced(RELOAD_DELAY_MS, async () => {
  await reloadChannels();
  void refreshContextUnread();
  void refreshBadge();
});

/** Channels that the person is deleting here. They disappear without a notice. The next channel can get the focus. */
const deletedHere = new Set<string>();

export async function deletingChannels(channelIds: string[], work: () => Promise<void>): Promise<void> {
  for (const id of channelIds) deletedHere.add(id);
  try {
    await work();
  } finally {
    for (const id of channelIds) deletedHere.delete(id);
  }
}

/** `known` contains the records of the removed channels, because the list may already be without them. */
export function removeChannels(channelIds: string[], known = getState().channels): void {
  if (channelIds.length === 0) return;
  const gone = new Set<string | null>(channelIds);
  const lost = known.filter(({ id }) => gone.has(id) && !deletedHere.has(id));
  const { channelId, threadChannelId } = visibilityInput(getState());
  const open = lost.filter(({ id }) => id === channelId || id === threadChannelId);
  const goneThreads = Object.entries(getState().threads)
    .filter(([, { items }]) => gone.has(items[0]?.channel_id ?? null))
    .map(([id]) => id);
  for (const id of [...channelIds, ...goneThreads]) invalidateLoads(id);
  if (getState().channels.some(({ id, unread_count }) => gone.has(id) && unread_count > 0)) {
    scheduleBadgeRefresh();
  }
  if (getState().threadList.items.some(({ channel }) => gone.has(channel.id))) scheduleThreadInboxReload();
  changeChannels((channels) => channels.filter((channel) => !gone.has(channel.id)));
  setState((state) => ({
    lists: Object.fromEntries(Object.entries(state.lists).filter(([id]) => !gone.has(id))),
    threads: Object.fromEntries(Object.entries(state.threads).filter(([id]) => !goneThreads.includes(id))),
    ...(gone.has(state.activeChannelId) && {
      activeChannelId: null,
      ...(!state.threadsOpen && { openThreadId: null }),
    }),
    // The open thread may belong to another channel than the one beside it.
    ...(gone.has(visibilityInput(state).threadChannelId) && { openThreadId: null }),
    ...(gone.has(state.membersChannelId) && { membersChannelId: null }),
    panelBack: state.panelBack.filter((panel) => panel.kind !== 'members' || !gone.has(panel.id)),
  }));
  openAnyChannel();
  if (open.length > 0) preventAutoFocus();
  if (lost.length > 0) emitPageEvent('bolm-channels-gone', { gone: lost, open });
}

/** If no channel is open, opens the one where the person left off, or otherwise the general one. */
function openAnyChannel(): void {
  const state = getState();
  const { activeChannelId, channels, focused } = state;
  if (activeChannelId !== null) return;
  const left = lastOpenView()?.channelId;
  const next =
    channels.find(({ id }) => id === left) ??
    channels.find((channel) => channel.kind === 'channel' && isGeneralChannelName(channel.name)) ??
    channels[0];
  if (!next) return;
  // If another view covers the channel, only the channel behind it changes, and the view stays open.
  if (openMainViewId(state) || state.awaitedAgentId) setState({ activeChannelId: next.id });
  else openChannel(next.id, { markRead: focused, keepPanel: true });
}

// Direct messages

export const hasAgent = (channel: Channel, agentId: string): boolean =>
  channel.members.some((member) => member.type === 'agent' && member.id === agentId);

/** Returns the direct conversation with this agent. Those with several agents don't count. */
export function findAgentDm(channels: Channel[], agentId: string | null | undefined): Channel | undefined {
  if (!agentId) return undefined;
  return channels.find(
    (channel) =>
      channel.kind === 'dm' &&
      hasAgent(channel, agentId) &&
      channel.members.every((member) => member.type !== 'agent' || member.id === agentId),
  );
}

const ownDm = (agentId: string): Channel | undefined =>
  getState().channels.find(
    (channel) =>
      channel.kind === 'dm' &&
      channel.members.some((member) => member.type === 'user') &&
      hasAgent(channel, agentId),
  );

async function askForDm(agentId: string): Promise<Channel> {
  const generation = counters.loadGeneration;
  try {
    return await getApi()!.openDm(agentId);
  } catch (failure) {
    const isHere = generation === counters.loadGeneration;
    // The response may have been lost although the conversation was created and reported by a live event.
    const made = isHere && ownDm(agentId);
    if (made) return made;
    if (isHere) emitPageEvent('bolm-dm-failed', { agentId, failure });
    throw failure;
  }
}

/** Requests for new conversations, by workspace load and agent. Repeated calls share one request. */
const beingMade = new Map<string, Promise<Channel>>();

function makeDm(agentId: string): Promise<Channel> {
  const key = `${counters.loadGeneration} ${agentId}`;
  const making = beingMade.get(key) ?? askForDm(agentId).finally(() => beingMade.delete(key));
  beingMade.set(key, making);
  return making;
}

/**
 * Opens the direct conversation with an agent. While a first one is being created, an empty one covers the previous
 * channel, so that the person doesn't write there by mistake. Returns the channel id, even if the person has gone
 * elsewhere, or null if the conversation couldn't be created or another workspace was loaded.
 */
export async function openDmWithAgent(agentId: string): Promise<string | null> {
  const known = ownDm(agentId);
  if (known) {
    openChannel(known.id);
    return known.id;
  }
  const generation = counters.loadGeneration;
  const isAwaited = () => generation === counters.loadGeneration && getState().awaitedAgentId === agentId;
  counters.navSeq++;
  setState({ awaitedAgentId: agentId, openThreadId: null, panelBack: [], ...withoutCover(getState()) });
  try {
    const channel = await makeDm(agentId);
    if (generation !== counters.loadGeneration) return null;
    putChannel(channel);
    if (isAwaited()) {
      const isElsewhere = writesElsewhere();
      openChannel(channel.id, { keepPanel: true });
      if (isElsewhere) preventAutoFocus();
    }
    return channel.id;
  } catch {
    if (isAwaited()) {
      leaveAwaitedPlace();
      preventAutoFocus();
    }
    return null;
  }
}

/** Returns to the view behind a conversation that is still being created. Returns false if there is none. */
export function leaveAwaitedPlace(): boolean {
  if (getState().awaitedAgentId === null) return false;
  setState({ awaitedAgentId: null });
  const channelId = channelInPlace(getState());
  // The messages of the channel that is now visible may not be loaded yet.
  if (channelId) loadShown(channelId);
  markVisibleChannelRead();
  return true;
}

// Members and the context of agents

/** If `wakeMessageId` is given, the agent answers this message immediately. */
export async function addAgentToChannel(
  channelId: string,
  agentId: string,
  wakeMessageId?: string,
): Promise<void> {
  await getApi()!.addMember(channelId, 'agent', agentId, wakeMessageId);
  changeChannel(channelId, (channel) =>
    channel.members.some((member) => member.id === agentId)
      ? {}
      : { members: [...channel.members, { type: 'agent', id: agentId }] },
  );
}

export async function removeAgentFromChannel(channelId: string, agentId: string): Promise<void> {
  await getApi()!.removeMember(channelId, 'agent', agentId).catch(throwUnlessGone);
  changeChannel(channelId, ({ members }) => ({
    members: members.filter((member) => member.type !== 'agent' || member.id !== agentId),
  }));
}

export async function resetChannelContext(
  channelId: string,
  threadRootId?: Message['thread_root_id'],
  agentId?: string,
) {
  const answer = await getApi()!.resetConversation(channelId, { threadRootId, agentId });
  emitPageEvent('bolm-context', { channelId, threadRootId });
  return answer;
}

/** Starts to compact the context. The service reports the result over the live socket. */
export const compactChannelContext = async (
  channelId: string,
  threadRootId?: Message['thread_root_id'],
  agentId?: string,
) => getApi()!.compactConversation(channelId, { threadRootId, agentId });

export function openChannelIfKnown(channelId: string): boolean {
  const known = getState().channels.some((channel) => channel.id === channelId);
  if (known) openChannel(channelId);
  return known;
}
