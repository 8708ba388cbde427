import { isGeneralChannelName } from '@/lib/channel-names';
import { coalesced } from '@/lib/coalesced';
import { refreshContextUnread } from './context-unread';
import { keptUnread, markConversationRead } from './kept-unread';
import { withChangesSince } from './late-answers';
import { NO_VIEW } from './main-views';
import { overtakeLoads } from './message-lists';
import { loadLatestMessages } from './message-loading';
import type { Channel, Message } from './records';
import { counters, getApi, getState, setState } from './state';

const RELOAD_DELAY_MS = 400;

/** Named channels before direct messages; the general one first, the latest conversation first. */
export function sortChannels(channels: Channel[]): Channel[] {
  return channels.toSorted((a, b) => {
    if (a.kind !== b.kind) return a.kind === 'channel' ? -1 : 1;
    if (a.kind === 'channel') {
      const general = Number(isGeneralChannelName(b.name)) - Number(isGeneralChannelName(a.name));
      return general || a.name.localeCompare(b.name);
    }
    const [first, second] = [a.last_message_at ?? '', b.last_message_at ?? ''];
    return first === second ? 0 : first > second ? -1 : 1;
  });
}

/** The list with the record's fields laid over the one of the same id, or with the record at its end. */
export function upsertById<T extends { id: string }>(list: T[], record: T): T[] {
  const held = list.find((entry) => entry.id === record.id);
  if (!held) return [...list, record];
  const fields = Object.keys(record) as (keyof T)[];
  if (fields.every((field) => Object.is(held[field], record[field]))) return list;
  return list.map((entry) => (entry === held ? { ...held, ...record } : entry));
}

const patchChannel = (channelId: string, patch: (channel: Channel) => Partial<Channel>) =>
  setState(({ channels }) => ({
    channels: channels.map((channel) =>
      channel.id === channelId ? { ...channel, ...patch(channel) } : channel,
    ),
  }));

/** Without `markRead` the channel is shown, but nobody has seen it yet. */
export function openChannel(channelId: string, { markRead = true }: { markRead?: boolean } = {}): void {
  keptUnread.release(channelId);
  const before = getState();
  const alreadyOpen = before.activeChannelId === channelId && !before.threadsOpen;
  const unread =
    markRead && before.channels.some((entry) => entry.id === channelId && entry.unread_count > 0);
  counters.navSeq++;
  setState({
    ...NO_VIEW,
    activeChannelId: channelId,
    ...(!alreadyOpen && { openThreadId: null, panelBack: [] }),
    ...(unread && {
      channels: before.channels.map((entry) =>
        entry.id === channelId ? { ...entry, unread_count: 0 } : entry,
      ),
    }),
  });
  const list = before.lists[channelId];
  if (!list || list.stale) void loadLatestMessages(channelId);
  if (unread) markConversationRead(channelId);
}

// The list of channels

let lastReload = 0;

/** False when the answer failed or came too late to count. */
async function loadChannels(adjust: (channel: Channel) => Channel): Promise<boolean> {
  const reload = ++lastReload;
  const generation = counters.loadGeneration;
  const before = getState().channels;
  const answer = await getApi()
    ?.listChannels()
    .catch(() => null);
  if (!answer || reload !== lastReload || generation !== counters.loadGeneration) return false;
  setState(({ channels }) => ({
    channels: sortChannels(withChangesSince(answer, before, channels, (channel) => channel.id).map(adjust)),
  }));
  return true;
}

export async function reloadChannels(): Promise<void> {
  await loadChannels((channel) => {
    const seen = channel.id === getState().activeChannelId && !keptUnread.has(channel.id);
    return seen && channel.unread_count > 0 ? { ...channel, unread_count: 0 } : channel;
  });
}

/** Several deletions in a row cost one reload. */
export const scheduleChannelsReload = coalesced(RELOAD_DELAY_MS, async () => {
  await loadChannels((channel) => channel);
  void refreshContextUnread();
});

export function removeChannels(channelIds: string[]): void {
  if (channelIds.length === 0) return;
  const gone = new Set<string | null>(channelIds);
  for (const id of channelIds) overtakeLoads(id);
  setState((state) => ({
    channels: state.channels.filter((channel) => !gone.has(channel.id)),
    lists: Object.fromEntries(Object.entries(state.lists).filter(([id]) => !gone.has(id))),
    ...(gone.has(state.activeChannelId) && { activeChannelId: null, openThreadId: null }),
    ...(gone.has(state.membersChannelId) && { membersChannelId: null }),
    panelBack: state.panelBack.filter((panel) => panel.kind !== 'members' || !gone.has(panel.id)),
  }));
  const { activeChannelId, channels } = getState();
  if (activeChannelId !== null) return;
  const next =
    channels.find((channel) => channel.kind === 'channel' && isGeneralChannelName(channel.name)) ??
    channels[0];
  if (next) openChannel(next.id);
}

// Direct messages

const hasAgent = (channel: Channel, agentId: string) =>
  channel.members.some((member) => member.type === 'agent' && member.id === agentId);

/** Not one between two agents. */
export function findAgentDm(channels: Channel[], agentId: string | null | undefined): Channel | undefined {
  if (!agentId) return undefined;
  return channels.find(
    (channel) =>
      channel.kind === 'dm' &&
      hasAgent(channel, agentId) &&
      channel.members.every((member) => member.type !== 'agent' || member.id === agentId),
  );
}

export async function openDmWithAgent(agentId: string): Promise<void> {
  const known = getState().channels.find(
    (channel) =>
      channel.kind === 'dm' &&
      channel.members.some((member) => member.type === 'user') &&
      hasAgent(channel, agentId),
  );
  if (known) return openChannel(known.id);
  const generation = counters.loadGeneration;
  const channel = await getApi()!.openDm(agentId);
  if (generation !== counters.loadGeneration) return;
  setState(({ channels }) => ({ channels: sortChannels(upsertById(channels, channel)) }));
  openChannel(channel.id);
}

export const conversationTitle = (channel: Channel, partnerName: string | null | undefined): string =>
  channel.kind === 'channel' ? `#${channel.name}` : partnerName?.trim() || channel.name;

// Members and what agents remember

/** The agent answers `wakeMessageId` at once, when given. */
export async function addAgentToChannel(
  channelId: string,
  agentId: string,
  wakeMessageId?: string,
): Promise<void> {
  await getApi()!.addMember(channelId, 'agent', agentId, wakeMessageId);
  patchChannel(channelId, (channel) =>
    channel.members.some((member) => member.id === agentId)
      ? {}
      : { members: [...channel.members, { type: 'agent', id: agentId }] },
  );
}

export async function removeAgentFromChannel(channelId: string, agentId: string): Promise<void> {
  await getApi()!.removeMember(channelId, 'agent', agentId);
  patchChannel(channelId, ({ members }) => ({
    members: members.filter((member) => member.type !== 'agent' || member.id !== agentId),
  }));
}

export async function resetChannelContext(
  channelId: string,
  threadRootId?: Message['thread_root_id'],
  agentId?: string,
) {
  const answer = await getApi()!.resetConversation(channelId, { threadRootId, agentId });
  window.dispatchEvent(new CustomEvent('bolm-context', { detail: { channelId, threadRootId } }));
  return answer;
}

/** The service announces the result over the live socket. */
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
