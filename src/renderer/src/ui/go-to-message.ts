import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';
import { jumpToMessage, type MessagePlace } from '@/store/conversations/jump-to-message';
import type { OpenResult } from '@/store/conversations/threads';

/** Shows an error if the message that the person wanted to open is missing or failed to load. */
export function toastJumpFailure(result: OpenResult): void {
  if (result === 'ok') return;
  showToast({ title: translate(result === 'missing' ? 'files.gone' : 'files.goFailed'), tone: 'error' });
}

export const goToMessage = async (place: MessagePlace) => toastJumpFailure(await jumpToMessage(place));
