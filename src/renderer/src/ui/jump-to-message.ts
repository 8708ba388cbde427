/*
 * Jumps to a message and shows an error toast if that didn't work, with one text for a missing
 * message and another for any other failure.
 */
import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';
import { jumpToMessage, type MessagePlace } from '@/store/jump-to-message';
import type { OpenResult } from '@/store/threads';

/** Says why the person isn't where they wanted to be. */
export function tellWhereMissed(result: OpenResult): void {
  if (result === 'ok') return;
  showToast({ title: translate(result === 'missing' ? 'files.gone' : 'files.goFailed'), tone: 'error' });
}

export const goToMessage = async (place: MessagePlace) => tellWhereMissed(await jumpToMessage(place));
