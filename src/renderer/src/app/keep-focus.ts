import { isDialogOpen, layerOf } from 'bolm-ui/open-layer';
import { focusAgain, isFocusFree } from 'bolm-ui/return-focus';
import { LONG_PATIENCE_MS } from '@/lib/api/patience';
import { isInWord } from '@/lib/writing';
import { isCursorLeft, leaveCursor } from '@/store/late-places';
import { focusWork } from './focus-work';

const LOOK_EVERY_MS = 100;
/** A button is disabled while its request is under way: on the next one, the same key would change something else. */
const MOST_LOOKS = LONG_PATIENCE_MS / LOOK_EVERY_MS;
/** A layer that has closed gives the focus back a little later; on a busy machine other timers come first. */
const LAYER_LOOKS = 5;

/** The browser lays out the page for the words, so it is asked for them only when there are any. */
const markedText = () => (getSelection()?.isCollapsed === false ? String(getSelection()) : '');

const isGone = (element: HTMLElement) => !element.isConnected || !element.checkVisibility();

/**
 * A control that is disabled or removed under the person's hands drops the focus, and the next keys would go
 * nowhere. Layers and panels give it back at once by themselves; this is for everything else.
 */
export function keepFocus(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const hear = ({ target, relatedTarget }: FocusEvent) => {
    clearTimeout(timer);
    if (relatedTarget || !(target instanceof HTMLElement)) return;
    const disabled = target.matches(':disabled');
    const layer = layerOf(target);
    const inMain = target.closest('main') !== null;
    const interrupted = isInWord(target);
    const giveBack = focusAgain(target);
    const marked = markedText();
    let layerLooks = LAYER_LOOKS;
    const look = (looks: number) => {
      if (!isFocusFree() || isCursorLeft()) return;
      const gone = isGone(target);
      const wait =
        layer && !layer.isConnected
          ? layerLooks-- > 0
          : !gone && target.matches(':disabled') && looks < MOST_LOOKS;
      if (wait) {
        timer = setTimeout(look, LOOK_EVERY_MS, looks + 1);
        return;
      }
      // The rest of the sentence was meant for nobody else.
      if (gone && interrupted) return leaveCursor();
      // Still there and as it was: the person pressed beside it. A dialog keeps the keys all the same.
      if (!gone && !disabled && !isDialogOpen()) return;
      // In a text field, the cursor would end what they have marked meanwhile.
      if (markedText() && markedText() !== marked) return;
      if (!(gone && inMain)) giveBack();
      if (isFocusFree()) focusWork();
    };
    timer = setTimeout(look, LOOK_EVERY_MS, 0);
  };
  document.addEventListener('focusout', hear);
  return () => {
    clearTimeout(timer);
    document.removeEventListener('focusout', hear);
  };
}
