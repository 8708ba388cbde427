import { isDialogOpen, layerOf } from 'bolm-ui/open-layer';
import { focusAgain, isFocusFree } from 'bolm-ui/return-focus';
import { isFieldInUse } from '@/lib/writing';
import { isAutoFocusPrevented, preventAutoFocus } from '@/store/place/focus';
import { composerFieldBeside } from '@/ui/focus-composer';
import { focusCurrentView } from './focus-current-view';

const LOOK_EVERY_MS = 100;
/** How many times to check whether a closed dialog returns the focus, which can take long on a busy machine. */
const LAYER_LOOKS = 5;

/** Returns the selected text. Reads it only if there is any, because the browser has to compute the layout for that. */
const selectedText = () => (getSelection()?.isCollapsed === false ? String(getSelection()) : '');

const isGone = (element: HTMLElement) => !element.isConnected || !element.checkVisibility();

/**
 * Moves the focus on when the control that has it is disabled or removed. The next key presses would otherwise have no
 * effect. Dialogs, menus and panels do this by themselves.
 */
export function keepFocus(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const onFocusOut = ({ target, relatedTarget }: FocusEvent) => {
    clearTimeout(timer);
    if (relatedTarget || !(target instanceof HTMLElement)) return;
    const disabled = target.matches(':disabled');
    const layer = layerOf(target);
    const inMain = target.closest('main') !== null;
    const composer = composerFieldBeside(target);
    const interrupted = isFieldInUse(target);
    const giveBack = focusAgain(target);
    const selectedBefore = selectedText();
    let layerLooks = LAYER_LOOKS;
    const check = () => {
      if (!isFocusFree() || isAutoFocusPrevented()) return;
      const gone = isGone(target);
      // Controls are disabled during their requests. If the focus moved to another one in the meantime, the next key
      // press would change that one.
      const wait = layer && !layer.isConnected ? layerLooks-- > 0 : !gone && target.matches(':disabled');
      if (wait) {
        timer = setTimeout(check, LOOK_EVERY_MS);
        return;
      }
      // The person was in the middle of a word. The rest must not end up in another field.
      if (gone && interrupted) return preventAutoFocus();
      // The control hasn't changed, so the person clicked beside it. Only a dialog takes the focus back then.
      if (!gone && !disabled && !isDialogOpen()) return;
      // Focusing a text field would clear text that the person has selected since.
      if (selectedText() && selectedText() !== selectedBefore) return;
      if (gone && composer) composer.focus({ preventScroll: true });
      else if (!(gone && inMain)) giveBack();
      if (isFocusFree()) focusCurrentView();
    };
    timer = setTimeout(check, LOOK_EVERY_MS);
  };
  document.addEventListener('focusout', onFocusOut);
  return () => {
    clearTimeout(timer);
    document.removeEventListener('focusout', onFocusOut);
  };
}
