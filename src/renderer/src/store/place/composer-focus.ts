import { Listeners } from 'bolm-ui/listeners';
import { isDialogOpen } from 'bolm-ui/open-layer';
import type { RefObject } from 'react';
import { isFieldInUse } from '@/lib/writing';
import { getState } from '../state';
import { columnHasEdits } from './column-form';
import { isPanelFloating } from './floating-panel';

const requests = new Listeners<[channelId: string, threadRootId: string | null]>('composer focus');

/**
 * Moves the focus to the composer of an open channel or thread, because the person wants to write there. The composer
 * of a place that opens takes the focus by itself.
 */
export const requestComposerFocus = (channelId: string, threadRootId: string | null): void =>
  requests.notify(channelId, threadRootId);
export const onComposerFocusRequest = requests.subscribe;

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
export function focusOnRequest(ref: RefObject<HTMLElement | null>): void {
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
