/** For when what the person was in has gone: they go on writing, or at the place that the sidebar marks. */
export function focusWork(): void {
  const field = document.querySelector<HTMLElement>('[data-tour=composer] textarea');
  const place = field ?? document.querySelector<HTMLElement>('.sidebar [aria-current]');
  place?.focus({ preventScroll: true });
}
