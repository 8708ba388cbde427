import { orGone } from '@/lib/api/api-error';
import { putChannel } from './channel-list';
import { deletingChannels, removeChannels } from './channels';
import { counters, getApi } from './state';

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
