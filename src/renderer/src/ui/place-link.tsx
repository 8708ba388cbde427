/*
 * Leads to a message or a channel, either directly through `goToPlace` or through a link that
 * calls it when clicked.
 */
import { showToast } from 'bolm-ui/toast';
import type { ReactNode } from 'react';
import { type TextKey, translate } from '@/lib/texts/translate';
import { openChannel } from '@/store/conversations/channels';
import { jumpToMessage } from '@/store/conversations/jump-to-message';
import { useStore } from '@/store/state';

export interface PlaceLinkProps {
  channelId: string;
  messageId?: string | null;
  threadRootId?: string | null;
  children: ReactNode;
}

/** Opens the message, or only its channel if the message no longer exists. */
export async function goToPlace(
  { channelId, messageId, threadRootId }: Omit<PlaceLinkProps, 'children'>,
  failedKey: TextKey = 'files.goFailed',
) {
  // An empty id counts as missing too, so only the channel is opened.
  if (!messageId) return openChannel(channelId);
  const result = await jumpToMessage({ channelId, messageId, threadRootId });
  // Only `'error'` leads to a toast. `failedKey` lets the caller choose its text.
  if (result === 'error') showToast({ title: translate(failedKey), tone: 'error' });
}

export function PlaceLink({ children, ...place }: PlaceLinkProps) {
  // A channel that isn't in the store is shown as plain text, not as a button. The selector
  // returns a boolean, so other changes to the channels don't render the link again.
  const known = useStore((state) => state.channels.some(({ id }) => id === place.channelId));
  if (!known) return <span>{children}</span>;
  return (
    <button type="button" className="rt-channel place-link" onClick={() => void goToPlace(place)}>
      {children}
    </button>
  );
}
