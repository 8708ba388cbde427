import { throwUnlessGone } from '@/lib/api/api-error';
import { counters, getApi, getState } from '../state';
import { putChannel } from './channel-list';
import { deletingChannels, loadChannels, removeChannels } from './channels';

/** Returns the current name and topic. Reloads the channels first, because live events may have been missed. */
export async function loadChannelDetails(channelId: string): Promise<{ name: string; topic: string } | null> {
  await loadChannels();
  const found = getState().channels.find(({ id }) => id === channelId);
  return found ? { name: found.name, topic: found.topic ?? '' } : null;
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
    await getApi()!.deleteChannel(channelId).catch(throwUnlessGone);
    removeChannels([channelId]);
  });
