import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';
import { openChannel } from '@/store/channels';
import { jumpToMessage, type MessagePlace } from '@/store/open-message';
import { getState } from '@/store/state';

type Place = Omit<MessagePlace, 'channelId' | 'messageId'> & {
  channelId: string | null;
  messageId?: string | null;
};

export const isReachable = (channelId: string | null): boolean =>
  getState().channels.some(({ id }) => id === channelId);

/** Goes to the message, to its channel when it has gone, and says why when neither can be had. */
export async function goToBoardPlace({ channelId, messageId, threadRootId }: Place): Promise<void> {
  if (!channelId || !isReachable(channelId))
    return showToast({ title: translate('board.gone'), tone: 'error' });
  if (!messageId) return openChannel(channelId);
  const result = await jumpToMessage({ channelId, messageId, threadRootId });
  if (result === 'missing') openChannel(channelId);
  if (result === 'error') showToast({ title: translate('board.failed'), tone: 'error' });
}
