import { orGone } from '@/lib/api/api-error';
import { changeChannel, putChannel } from './channel-list';
import { deletingChannels, removeChannels } from './channels';
import { counters, getApi } from './state';

/** Name and topic as they are by now, also while the live line is away. */
export async function readChannelWords(channelId: string): Promise<{ name: string; topic: string } | null> {
  const generation = counters.loadGeneration;
  const found = (await getApi()!.listChannels()).find(({ id }) => id === channelId);
  if (!found) return null;
  const { name, topic } = found;
  if (generation === counters.loadGeneration) changeChannel(channelId, () => ({ name, topic }));
  return { name, topic: topic ?? '' };
}

export async function saveChannel(
  channelId: string,
  changes: { name?: string; topic?: string | null },
): Promise<void> {
  const generation = counters.loadGeneration;
  const channel = await getApi()!.updateChannel(channelId, changes);
  if (generation === counters.loadGeneration) putChannel(channel);
}

export const removeChannel = (channelId: string): Promise<void> =>
  deletingChannels([channelId], async () => {
    await getApi()!.deleteChannel(channelId).catch(orGone);
    removeChannels([channelId]);
  });
