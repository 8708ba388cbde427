/*
 * Leads from a board card or station to its place in the app, after checking the channel against
 * those in the store.
 */
import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';
import { getState } from '@/store/state';
import { goToPlace, type PlaceLinkProps } from '@/ui/place-link';

type Place = Omit<PlaceLinkProps, 'children' | 'channelId'> & { channelId: string | null };

/**
 * Null matches no channel. The type predicate lets callers use the id as a string after the check.
 */
export const isReachable = (channelId: string | null): channelId is string =>
  getState().channels.some(({ id }) => id === channelId);

/** Opens the place, or shows an error if it no longer exists. */
export async function goToBoardPlace({ channelId, ...message }: Place): Promise<void> {
  if (isReachable(channelId)) await goToPlace({ channelId, ...message }, 'board.failed');
  else showToast({ title: translate('board.gone'), tone: 'error' });
}
