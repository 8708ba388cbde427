import { isAutoFocusPrevented } from '@/store/place/focus';
import { composerField, isComposerCovered } from '@/ui/focus-composer';

/**
 * Sets the focus when the element that had it is gone: to the composer, the current row of the open list, or the
 * current item of the sidebar.
 */
export function focusCurrentView(): void {
  if (isAutoFocusPrevented()) return;
  const row = document.querySelector<HTMLElement>('.ar-view [data-row][tabindex="0"]');
  // The settings cover everything else, so they come first.
  const settings = document.querySelector<HTMLElement>('.d1s-view:not([inert]) [aria-current]');
  const composer = composerField();
  const place =
    settings ??
    (composer && !isComposerCovered(composer) ? composer : row) ??
    document.querySelector<HTMLElement>('.sidebar [aria-current]');
  place?.focus({ preventScroll: true });
}
