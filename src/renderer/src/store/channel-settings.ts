import { orGone } from '@/lib/api/api-error';
import { putChannel } from './channel-list';
import { removeChannels } from './channels';
import { counters, getApi } from './state';

export async function saveChannel(
  channelId: string,
  changes: { name?: string; topic?: string | null },
): Promise<void> {
  const generation = counters.loadGeneration;
  const channel = await getApi()!.updateChannel(channelId, changes);
  if (generation === counters.loadGeneration) putChannel(channel);
}

export async function removeChannel(channelId: string): Promise<void> {
  await getApi()!.deleteChannel(channelId).catch(orGone);
  removeChannels([channelId]);
}
