import { isCursorLeft } from '@/store/late-places';
import { composerField } from '@/ui/focus-composer';

/**
 * For when what the person was in has gone: they go on writing, in the list of the work area that they came from,
 * or at the place that the sidebar marks.
 */
export function focusWork(): void {
  if (isCursorLeft()) return;
  const row = document.querySelector<HTMLElement>('.ar-view [data-row][tabindex="0"]');
  // They lie over everything else.
  const settings = document.querySelector<HTMLElement>('.d1s-view:not([inert]) [aria-current]');
  const place =
    settings ?? composerField() ?? row ?? document.querySelector<HTMLElement>('.sidebar [aria-current]');
  place?.focus({ preventScroll: true });
}
