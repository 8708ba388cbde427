import { isWriting } from '@/lib/writing';
import { followReader, holdPlace, notePlace, offsetOf, type RowPosition, rowsInSight } from './reading-place';
import { GESTURE_MS, type ScrollFollow, type ScrollMetrics } from './scroll-follow';

/** For this long after a click in a message, a change of width leaves that message in its place. */
const ANCHOR_KEEP_MS = 2000;
const ANCHOR_REFRESH_MS = 120;
const SCROLL_KEYS = new Set(['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End', ' ']);
const ROW = '[id^="msg-"],.bw-fold';
/** If a clicked row grows by more than this, the person has opened something in it. Answering a card adds less. */
const OPENED_PX = 15;
/** A hovered or focused consent button, or the button of an open menu, since the menu moves with it. */
const DECIDING = '[data-consent]:is(:hover,:focus-visible),[aria-haspopup=menu][aria-expanded=true]';
const FIELD = 'input,textarea';

export const metricsOf = (box: HTMLElement): ScrollMetrics => ({
  top: box.scrollTop,
  height: box.scrollHeight,
  viewport: box.clientHeight,
});

interface Follower {
  atEnd: () => boolean;
  pin: () => void;
  /** Updates whether the list is at its end, as if the person had scrolled to the current position. */
  settle: (metrics: ScrollMetrics) => void;
}

/**
 * Watches sizes and gestures: a list at its end stays there, any other keeps the reader's place. Returns the function
 * that stops watching.
 */
export function watchList(box: HTMLElement, follow: ScrollFollow, list: Follower): () => void {
  let width = box.clientWidth;
  /**
   * The first visible row. It is noted only once scrolling has stopped, so that errors don't add up while the width
   * changes step by step.
   */
  let visible: RowPosition | undefined;
  let pressed: (RowPosition & { at: number; height: number }) | null = null;
  let rest: ReturnType<typeof setTimeout> | undefined;
  let again: ReturnType<typeof setTimeout> | undefined;
  const remember = () => {
    if (box.clientWidth === width) visible = rowsInSight(box)[0];
  };

  const changedWidth = (held: RowPosition | null): boolean => {
    if (box.clientWidth === width) return false;
    width = box.clientWidth;
    const anchor = held ?? (list.atEnd() ? undefined : visible);
    if (!anchor?.row.isConnected) return false;
    follow.gesture();
    const moved = offsetOf(anchor.row) - anchor.offset;
    if (Math.abs(moved) >= 1) box.scrollTop += moved;
    return true;
  };
  const resized = () => {
    clearTimeout(again);
    if (!follow.deciding()) pushDown('');
    const held = pressed && Date.now() - pressed.at < ANCHOR_KEEP_MS ? pressed : null;
    const widthChanged = changedWidth(held);
    // After a click, the rows aren't held in place: something that the person opens pushes down the rows below it.
    if (!widthChanged && !held && !list.atEnd()) {
      holdPlace(box);
      return;
    }
    if (!widthChanged && list.atEnd()) {
      if (held && held.row.getBoundingClientRect().height > held.height + OPENED_PX) {
        list.settle(metricsOf(box));
      } else if (follow.onResize(true, metricsOf(box))) list.pin();
      else if (follow.userActive() || follow.smoothing()) {
        if (follow.deciding()) holdAim();
        again = setTimeout(resized, GESTURE_MS);
      }
    }
    notePlace(box);
  };

  /**
   * The button that the person is about to click, or the field in which they write. It keeps its place, whatever grows
   * above or below.
   */
  let aim: RowPosition | null = null;
  const findAim = () =>
    box.querySelector(DECIDING) ?? (isWriting() ? box.querySelector(`:is(${FIELD}):focus`) : null);
  const takeAim = () => {
    const row = findAim();
    aim = row && { row, offset: offsetOf(row) };
  };
  // These events can arrive before `resized` has moved the aim back to its place, so that place is kept.
  const changeAim = () => {
    if (findAim() !== aim?.row) takeAim();
  };
  const pushDown = (by: string) =>
    (box.firstElementChild as HTMLElement | null)?.style.setProperty('margin-top', by);
  const holdAim = () => {
    if (!aim?.row.isConnected) return;
    box.scrollTop += offsetOf(aim.row) - aim.offset;
    // A list too short to scroll is at the bottom of its box, and grows upwards. A top margin moves the button back.
    const risen = aim.offset - offsetOf(aim.row);
    if (risen > 0) pushDown(`${offsetOf(box.firstElementChild!) - offsetOf(box) + risen}px`);
  };
  follow.deciding = () => findAim() !== null;
  const sizes = new ResizeObserver(resized);
  const watchChildren = () => {
    sizes.disconnect();
    sizes.observe(box);
    for (const child of box.children) sizes.observe(child);
  };
  const children = new MutationObserver(() => {
    watchChildren();
    resized();
  });
  watchChildren();
  children.observe(box, { childList: true });
  notePlace(box);
  remember();

  const ends = new AbortController();
  const on = { signal: ends.signal, passive: true };
  const gesture = () => follow.gesture();
  box.addEventListener('wheel', gesture, on);
  box.addEventListener('touchmove', gesture, on);
  for (const type of ['pointerover', 'focusin', 'input']) box.addEventListener(type, changeAim, on);
  // A person who goes from a card's field to the next one, or to a button, stays there, even if the list has grown.
  const stay = ({ target, relatedTarget }: FocusEvent) => {
    const inList = relatedTarget instanceof Node && box.contains(relatedTarget);
    // At 0, the list may have a margin from `pushDown`, which would count as messages below.
    if (inList && box.scrollTop > 0 && (target as Element).matches(FIELD)) list.settle(metricsOf(box));
  };
  box.addEventListener('focusout', stay, on);
  box.addEventListener('load', resized, { ...on, capture: true });
  box.addEventListener('keydown', (event) => SCROLL_KEYS.has(event.key) && follow.gesture(), on);
  box.addEventListener('pointerdown', () => follow.drag(true), on);
  // Click events come from the pointer and from keys, and arrive before anything opens.
  box.addEventListener(
    'click',
    ({ target }) => {
      takeAim();
      const row = target instanceof Element ? target.closest(ROW) : null;
      pressed = row && {
        row,
        offset: offsetOf(row),
        height: row.getBoundingClientRect().height,
        at: Date.now(),
      };
    },
    on,
  );
  const drop = () => follow.dragging && follow.drag(false);
  window.addEventListener('pointerup', drop, on);
  window.addEventListener('pointercancel', drop, on);
  // Releasing a scroll bar fires no pointerup event.
  window.addEventListener('pointermove', (event) => event.buttons === 0 && drop(), on);
  box.addEventListener(
    'scroll',
    () => {
      takeAim();
      followReader(box);
      clearTimeout(rest);
      rest = setTimeout(remember, ANCHOR_REFRESH_MS);
    },
    on,
  );
  return () => {
    ends.abort();
    clearTimeout(rest);
    clearTimeout(again);
    sizes.disconnect();
    children.disconnect();
  };
}
