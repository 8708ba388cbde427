import { isDialogOpen } from 'bolm-ui/open-layer';
import { editCount, isDictating, isWriting, lastEditedField, stoppedWritingCount } from '@/lib/writing';
import { counters } from '../state';

let lastWish: unknown;

/**
 * Call this before a request after which another view opens. The returned function tells whether the person still waits
 * for it, and hasn't gone elsewhere, asked for another view or begun to write. An equal `wish` means the same view.
 */
export function awaitPlace(wish: unknown = Symbol('place')): () => boolean {
  lastWish = wish;
  const { loadGeneration, navSeq } = counters;
  const written = editCount();
  // If the person was already dictating when they asked for the view, they still want to go there.
  const dictated = isDictating();
  return () =>
    lastWish === wish &&
    loadGeneration === counters.loadGeneration &&
    navSeq === counters.navSeq &&
    written === editCount() &&
    (dictated || !isDictating());
}

/** Returns whether the person is in a dialog or writes outside the main area. New views mustn't take the focus then. */
export const writesElsewhere = (): boolean =>
  isDialogOpen() || (isWriting() && !document.activeElement?.closest('main'));

/** Returns values that change when the person navigates, clicks, presses Escape or writes in another field. */
const whereabouts = () => [counters.navSeq, lastEditedField(), stoppedWritingCount()] as const;
let taken: ReturnType<typeof whereabouts> | undefined;

/** Call this when a view disappears by itself. The text that the person is typing must not end up in the next view. */
export const preventAutoFocus = (): void => {
  taken = whereabouts();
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
  return taken?.every((each, i) => each === now[i]) ?? false;
};
