/*
 * Wires one list element to two helpers: `anchor` hears what the person aims at, focuses, types,
 * clicks and scrolls, while `follow` hears gestures and drags. Size changes of the box or its
 * children, and added or removed children, lead to `anchor.hold()`. Every listener shares one
 * abort signal, so a single call ends them together with both observers and the timer.
 */
import type { ListAnchor } from './list-anchor';
import { GESTURE_MS, type ScrollFollow } from './scroll-follow';

const SCROLL_KEYS = new Set(['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End', ' ']);
const ROW = '[id^="msg-"],.bw-fold';

/** Reports changes of sizes and what the person does to the list's anchor. Returns the function that ends this. */
export function watchList(box: HTMLElement, follow: ScrollFollow, anchor: ListAnchor): () => void {
  let again: ReturnType<typeof setTimeout> | undefined;
  // Repeats itself every `GESTURE_MS` for as long as `anchor.hold()` returns true. Clearing the
  // timer first keeps at most one repeat pending, however many size changes arrive.
  const hold = () => {
    clearTimeout(again);
    if (anchor.hold()) again = setTimeout(hold, GESTURE_MS);
  };
  const sizes = new ResizeObserver(hold);
  // The box keeps its own size when its content grows, so its children are observed too.
  // Disconnecting first lets go of children that have been removed.
  const watchChildren = () => {
    sizes.disconnect();
    sizes.observe(box);
    for (const child of box.children) sizes.observe(child);
  };
  const children = new MutationObserver(() => {
    watchChildren();
    hold();
  });
  watchChildren();
  children.observe(box, { childList: true });

  const ends = new AbortController();
  const on = { signal: ends.signal, passive: true };
  box.addEventListener('scroll', () => anchor.noteScroll(), on);
  for (const type of ['pointerover', 'focusin']) box.addEventListener(type, () => anchor.noteAim(), on);
  box.addEventListener('focusin', ({ target }) => anchor.noteFocus(target as Element), on);
  box.addEventListener('input', () => anchor.noteInput(), on);
  // Click events come from the pointer and from keys, and arrive before anything opens.
  box.addEventListener(
    'click',
    ({ target }) => {
      // A click on an icon inside a button counts for the button.
      const button = target instanceof Element ? target.closest('button,a,summary') : null;
      const row = button?.closest(ROW);
      if (row) anchor.noteClick(button!, row);
    },
    on,
  );

  box.addEventListener('wheel', () => follow.gesture(), on);
  box.addEventListener('touchmove', () => follow.gesture(), on);
  box.addEventListener('keydown', (event) => SCROLL_KEYS.has(event.key) && follow.gesture(), on);
  box.addEventListener('pointerdown', () => follow.drag(true), on);
  // Pointer moves without a pressed button arrive constantly; the check lets just the first one
  // end a drag.
  const drop = () => follow.dragging && follow.drag(false);
  window.addEventListener('pointerup', drop, on);
  window.addEventListener('pointercancel', drop, on);
  // Releasing a scroll bar fires no pointerup event.
  window.addEventListener('pointermove', (event) => event.buttons === 0 && drop(), on);
  return () => {
    ends.abort();
    clearTimeout(again);
    sizes.disconnect();
    children.disconnect();
  };
}
