import { Listeners } from 'bolm-ui/listeners';
import { isDialogOpen } from 'bolm-ui/open-layer';
import { isWriting, lastEditedField, stoppedWritingCount } from '@/lib/writing';
import { counters } from '../state';

const requests = new Listeners<[channelId: string, threadRootId: string | null]>('composer focus');

/**
 * Asks the composer of an open channel or thread to take the focus, because the person wants to write there. The
 * composer of a place that opens takes the focus by itself.
 */
export const requestComposerFocus = (channelId: string, threadRootId: string | null): void =>
  requests.notify(channelId, threadRootId);
export const onComposerFocusRequest = requests.subscribe;

/** Returns whether the person is in a dialog or writes outside the main area. New views mustn't take the focus then. */
export const writesElsewhere = (): boolean =>
  isDialogOpen() || (isWriting() && !document.activeElement?.closest('main'));

/** Returns values that change when the person navigates, clicks, presses Escape or writes in another field. */
const whereabouts = () => [counters.navSeq, lastEditedField(), stoppedWritingCount()] as const;
let preventedAt: ReturnType<typeof whereabouts> | undefined;

/** Call this when a view disappears by itself. The text that the person is typing must not end up in the next view. */
export const preventAutoFocus = (): void => {
  preventedAt = whereabouts();
};

/** Call this while a thread is loading in which the person wants to write. Their words must not end up elsewhere. */
export function releaseFocus(): void {
  const blur = () => {
    if (isAutoFocusPrevented() && document.activeElement instanceof HTMLElement)
      document.activeElement.blur();
  };
  preventAutoFocus();
  blur();
  // Again after the timer with which the menu or search that led here returns the focus.
  setTimeout(() => setTimeout(blur));
}

/** Returns whether no view may take the focus by itself, because the previous one disappeared while in use. */
export const isAutoFocusPrevented = (): boolean => {
  const now = whereabouts();
  return preventedAt?.every((each, i) => each === now[i]) ?? false;
};
