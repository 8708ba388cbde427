import type { ScrollFollow } from './scroll-follow';

const between = (low: number, value: number, high: number) => Math.min(Math.max(low, value), high);

/**
 * Keeps a selection that is dragged beyond the list within it. The browser would continue it elsewhere in the page,
 * often at its very top. Returns the function that ends this.
 */
export function keepSelection(box: HTMLElement, follow: ScrollFollow): () => void {
  const ends = new AbortController();
  const on = { signal: ends.signal, passive: true };
  let [x, y] = [0, 0];

  const keep = () => {
    const selection = getSelection();
    if (selection && box.contains(selection.anchorNode) && !box.contains(selection.focusNode)) {
      const { top, bottom } = box.getBoundingClientRect();
      const { left, right } = box.firstElementChild!.getBoundingClientRect();
      const end = document.caretPositionFromPoint(
        between(left + 1, x, right - 1),
        between(top + 1, y, bottom - 1),
      );
      if (end && box.contains(end.offsetNode)) selection.extend(end.offsetNode, end.offset);
    }
    // The browser also extends the selection while the list scrolls and the pointer rests.
    if (follow.dragging) requestAnimationFrame(keep);
  };
  box.addEventListener('selectstart', () => follow.dragging && requestAnimationFrame(keep), on);
  const track = ({ clientX, clientY }: PointerEvent) => {
    [x, y] = [clientX, clientY];
  };
  window.addEventListener('pointermove', track, on);
  return () => ends.abort();
}
