const HIGHLIGHT_MS = 1600;

/** The message in each list to which Tab leads: the last one that had the focus or that was shown to the person. */
export const tabStops = new WeakMap<Element, Element>();

/** Returns whether a row of a conversation is at least partly visible. */
export function isInSight(row: Element): boolean {
  const box = row.closest('.bw-scroll')?.getBoundingClientRect();
  const { top, bottom } = row.getBoundingClientRect();
  return box !== undefined && top < box.bottom && bottom > box.top;
}

/** Scrolls to a message and highlights it for a moment. */
export function showMessage(row: HTMLElement | null): void {
  if (!row) return;
  // Rows that haven't been in view have only an estimated height. Scrolling past them would end in the wrong place.
  const list = row.closest('.msg-stream');
  if (list) tabStops.set(list, row);
  const renderFully = () => list?.toggleAttribute('data-whole', list.querySelector('.flash') !== null);
  row.classList.remove('flash');
  // Forces a layout, so that the browser notices the removed class and restarts the animation.
  void row.offsetWidth;
  row.classList.add('flash');
  const height = list?.scrollHeight;
  renderFully();
  // A smooth scroll would stop early if older rows are added above or if the list's height changes.
  const smooth =
    list?.scrollHeight === height &&
    isInSight(row) &&
    !matchMedia('(prefers-reduced-motion: reduce)').matches;
  row.scrollIntoView({ block: 'center', behavior: smooth ? 'smooth' : 'auto' });
  setTimeout(() => {
    row.classList.remove('flash');
    renderFully();
  }, HIGHLIGHT_MS);
}
