import { removeChannels, sortChannels, upsertById } from './channels';
import type { Channel } from './records';
import { counters, getApi, setState } from './state';

export async function saveChannel(
  channelId: string,
  changes: { name?: string; topic?: string | null },
): Promise<void> {
  const generation = counters.loadGeneration;
  const channel = await getApi()!.updateChannel(channelId, changes);
  if (generation === counters.loadGeneration) putChannel(channel);
}

export const putChannel = (channel: Channel): void =>
  setState(({ channels }) => ({ channels: sortChannels(upsertById(channels, channel)) }));

export async function removeChannel(channelId: string): Promise<void> {
  await getApi()!.deleteChannel(channelId);
  removeChannels([channelId]);
}
