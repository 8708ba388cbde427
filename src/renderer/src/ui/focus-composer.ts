import { isDialogOpen } from 'bolm-ui/open-layer';
import { type RefObject, useEffect } from 'react';
import { isFieldInUse } from '@/lib/writing';
import { columnHasEdits } from '@/store/place/column-form';
import { isPanelFloating } from '@/store/place/floating-panel';
import { isAutoFocusPrevented, onComposerFocusRequest } from '@/store/place/focus';
import { getState } from '@/store/state';

/** Returns the text field in which the person writes to the open channel. */
export const composerField = () => document.querySelector<HTMLElement>('[data-tour=composer] textarea');

/** Returns the text field of the conversation that contains the element. It may be a thread beside the open channel. */
export const composerFieldBeside = (element: Element) =>
  element.closest('.chat, .bd-station')?.querySelector<HTMLElement>('.composer textarea');

/** Focuses the composer in the next frame, because its channel may not have rendered yet. */
export const focusComposer = () => requestAnimationFrame(() => composerField()?.focus());

/**
 * Returns whether unsaved edits cover the composers, or the open thread hides that of the channel. The person wouldn't
 * see what they write there.
 */
export function isComposerCovered(composer: HTMLElement): boolean {
  if (isPanelFloating() && columnHasEdits()) return true;
  const thread = getState().openThreadId === null ? null : document.querySelector('.panel');
  if (!thread || thread.contains(composer)) return false;
  return thread.getBoundingClientRect().left <= composer.getBoundingClientRect().left;
}

/**
 * Focuses the composer, unless the person has begun to write elsewhere or something covers it. Repeats this in the next
 * two frames, because what the person has just left, such as a menu or the settings, may still move the focus. Stops
 * when the person moves it on with Tab.
 */
function focusOnRequest(ref: RefObject<HTMLElement | null>): void {
  let tries = 3;
  const stopAtTab = ({ key }: KeyboardEvent) => {
    if (key === 'Tab') tries = 0;
  };
  window.addEventListener('keydown', stopAtTab, true);
  const focus = () => {
    if (tries === 0) {
      window.removeEventListener('keydown', stopAtTab, true);
      return;
    }
    tries -= 1;
    const field = ref.current;
    if (field && !isFieldInUse() && !isDialogOpen() && !isComposerCovered(field)) field.focus();
    requestAnimationFrame(focus);
  };
  focus();
}

interface ComposerPlace {
  channelId: string;
  threadRootId: string | null;
  /** Whether the composer takes the focus when its place opens. */
  autoFocus: boolean;
}

/** Focuses a composer when its place opens, and when the person wants to write there although it is already open. */
export function useComposerFocus(ref: RefObject<HTMLElement | null>, place: ComposerPlace): void {
  const { channelId, threadRootId, autoFocus } = place;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the composer takes the focus in every new place
  useEffect(() => {
    const field = ref.current;
    if (autoFocus && field && !isAutoFocusPrevented() && !isComposerCovered(field)) field.focus();
  }, [autoFocus, channelId, threadRootId, ref]);
  useEffect(
    () =>
      onComposerFocusRequest((askedChannel, askedRoot) => {
        if (askedChannel === channelId && askedRoot === threadRootId) focusOnRequest(ref);
      }),
    [channelId, threadRootId, ref],
  );
}
