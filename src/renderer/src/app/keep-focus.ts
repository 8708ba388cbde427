import { isDialogOpen } from 'bolm-ui/open-layer';
import { focusAgain, isFocusFree } from 'bolm-ui/return-focus';
import { focusWork } from './focus-work';

const LOOK_EVERY_MS = 100;
/** A button is disabled while its request is under way. */
const MOST_LOOKS = 50;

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
    const inMain = target.closest('main') !== null;
    const giveBack = focusAgain(target);
    const look = (looks: number) => {
      if (!isFocusFree()) return;
      const gone = isGone(target);
      if (!gone && target.matches(':disabled') && looks < MOST_LOOKS) {
        timer = setTimeout(look, LOOK_EVERY_MS, looks + 1);
        return;
      }
      // Still there and as it was: the person pressed beside it. A dialog keeps the keys all the same.
      if (!gone && !disabled && !isDialogOpen()) return;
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
