/*
 * Decides when a message list moves by itself. The rules for being at the end come from
 * `follow-state`, while `ScrollFollow` is told of gestures, drags and the hook's own scrolling and
 * judges each scroll event. The `sticky` object joins the two and is shared by the effects: one
 * feeds in new items, one reacts to sizes and input, one handles the jump shortcut. When the width
 * changes, text wraps anew, so a remembered row is put back at its old offset unless the list is
 * at its end.
 */
import { type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { Message } from '@/store/records';
import { useStore } from '@/store/state';
import { isMacPlatform } from '@/ui/platform';
import {
  type FollowState,
  followEnd,
  followItems,
  followScroll,
  isJumpShortcut,
  leaveEnd,
  startFollow,
} from './follow-state';
import { ScrollFollow, type ScrollMetrics, SMOOTH_SCROLL_MS } from './scroll-follow';

/** A message touched by the pointer stays in its place for so long when the width changes. */
const ANCHOR_KEEP_MS = 2000;
const ANCHOR_REFRESH_MS = 120;
const SCROLL_KEYS = new Set(['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End', ' ']);
const ROW = '[id^="msg-"]';

/**
 * `offset` is the distance in pixels from the box's top edge to the row's, negative for a row that
 * begins above it.
 */
interface Anchor {
  row: Element;
  offset: number;
}

/** The first message row that reaches into the visible part. */
function firstVisibleMessage(box: Element, offsetOf: (row: Element) => number): Anchor | null {
  const top = box.getBoundingClientRect().top;
  const rows = box.querySelectorAll(ROW);
  // Rows stand in order, so halving finds it without measuring them all.
  let [low, high] = [0, rows.length];
  // Looks for the first row whose lower edge is below the box's top. With the top at 60 and rows
  // ending at 40, 90 and 150, the middle row passes, the first fails, and `low` ends at 1. If no
  // row passes, `low` equals the length and the result is null.
  while (low < high) {
    const middle = (low + high) >> 1;
    if (rows[middle]!.getBoundingClientRect().bottom > top) high = middle;
    else low = middle + 1;
  }
  const row = rows[low];
  return row ? { row, offset: offsetOf(row) } : null;
}

const metricsOf = (box: HTMLElement): ScrollMetrics => ({
  top: box.scrollTop,
  height: box.scrollHeight,
  viewport: box.clientHeight,
});

/**
 * A field with text in it keeps its keys, since they may move the cursor there. An empty field
 * lets the jump shortcut through.
 */
const isBusyField = (target: EventTarget | null): boolean => {
  if (!(target instanceof HTMLElement)) return false;
  if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return target.value !== '';
  return target.isContentEditable && target.textContent !== '';
};

/**
 * While one of these is open, the shortcut doesn't scroll the list behind it.
 */
const OPEN_LAYER = '[role=dialog],[role=alertdialog],[role=menu],[role=listbox]';

export interface StickyOptions {
  /** The list has newer pages that aren't loaded. */
  newer: boolean;
  shortcut?: 'window' | RefObject<HTMLElement | null>;
  /** What leads to the newest message while newer pages exist. */
  onJump?: () => void;
}

export interface StickyScroll {
  state: FollowState;
  atEnd: () => boolean;
  onScroll: () => void;
  jump: (smooth?: boolean) => void;
  /** As if at the end, without scrolling. */
  reset: () => void;
  release: () => void;
  pin: () => void;
}

/** Keeps a message list at its newest message while it grows, and the reader's place while it changes its width. */
export function useStickyScroll(
  boxRef: RefObject<HTMLElement | null>,
  items: readonly Message[],
  options: StickyOptions,
): StickyScroll {
  const { newer, shortcut } = options;
  const userId = useStore((state) => state.profile?.user.id);
  const [state, setState] = useState(() => startFollow(items.at(-1)?.id ?? null));
  // The callbacks and DOM listeners live longer than one render, so they read the current values
  // from this ref. That lets `sticky` keep its identity and spares the effects from being set up
  // again on each render.
  const latest = useRef({ state, newer, onJump: options.onJump });
  latest.current.newer = newer;
  latest.current.onJump = options.onJump;
  const [follow] = useState(() => new ScrollFollow());

  const sticky = useMemo(() => {
    const set = (next: FollowState) => {
      // Returning the same object means no change and no render. Otherwise the ref is written
      // before React's state, so a second call in the same event builds on the first.
      if (next === latest.current.state) return;
      latest.current.state = next;
      setState(next);
    };
    const pin = () => {
      const box = boxRef.current;
      if (!box) return;
      // The browser limits this to the greatest possible position, a viewport less than the full
      // height. The value is therefore read back for `follow`, which gets the real position.
      box.scrollTop = box.scrollHeight;
      follow.pinned(box.scrollTop);
    };
    return {
      set,
      pin,
      // The end of the loaded rows isn't the newest message while newer pages exist, so both
      // conditions count.
      atEnd: () => latest.current.state.atEnd && !latest.current.newer,
      reset: () => set(followEnd(latest.current.state)),
      release: () => set(leaveEnd(latest.current.state)),
      onScroll: () => {
        const box = boxRef.current;
        if (!box) return;
        const metrics = metricsOf(box);
        const seen = follow.onScroll(latest.current.state.atEnd && !latest.current.newer, metrics);
        // No result means that this scroll event says nothing about the reader's wish, and the
        // state stays.
        if (!seen) return;
        set(followScroll(latest.current.state, seen.distance, metrics.viewport, latest.current.newer));
        if (seen.pin) pin();
      },
      jump: (smooth = true) => {
        const box = boxRef.current;
        // The state changes first, so the list counts as following before any scrolling starts. If
        // newer pages exist, `onJump` takes over and nothing is scrolled here.
        set(followEnd(latest.current.state));
        if (latest.current.newer && latest.current.onJump) return latest.current.onJump();
        if (!box) return;
        // People who prefer reduced motion get the direct jump, even when a smooth one was asked
        // for.
        const calm = !smooth || matchMedia('(prefers-reduced-motion: reduce)').matches;
        follow.smooth(calm ? 0 : SMOOTH_SCROLL_MS);
        if (calm) pin();
        else box.scrollTo({ top: box.scrollHeight, behavior: 'smooth' });
      },
    };
  }, [boxRef, follow]);

  useLayoutEffect(() => {
    const entries = items.map(({ id, author }) => ({
      id,
      mine: author.type === 'user' && (!author.id || author.id === userId),
    }));
    sticky.set(followItems(latest.current.state, entries, newer));
  }, [items, newer, userId, sticky]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: whether the end is the newest message has changed
  useEffect(() => sticky.onScroll(), [newer, sticky]);

  useEffect(() => {
    const box = boxRef.current;
    if (!box) return;
    let width = box.clientWidth;
    let visible: Anchor | null = null;
    let pressed: (Anchor & { at: number }) | null = null;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const offsetOf = (row: Element) => row.getBoundingClientRect().top - box.getBoundingClientRect().top;
    const remember = () => {
      // After a width change the rows may already be wrapped anew while `resized` hasn't run yet.
      // Measuring then would replace the offset that is needed to restore the place.
      if (box.clientWidth === width) visible = firstVisibleMessage(box, offsetOf);
    };

    const resized = () => {
      if (box.clientWidth !== width) {
        width = box.clientWidth;
        // A row pressed within the last two seconds wins, even at the end of the list, so what the
        // person just touched stays put. Otherwise the first visible row is held, but only away
        // from the end.
        const held = pressed && Date.now() - pressed.at < ANCHOR_KEEP_MS ? pressed : null;
        const anchor = held ?? (sticky.atEnd() ? null : visible);
        if (anchor?.row.isConnected) {
          follow.gesture();
          // A row that stood at 40 and now stands at 100 gives 60, and scrolling down by 60 puts
          // it back. Differences below one pixel are rounding and are left alone.
          const moved = offsetOf(anchor.row) - anchor.offset;
          if (Math.abs(moved) >= 1) box.scrollTop += moved;
          // Returning here keeps the pin below from undoing the restored place.
          return;
        }
      }
      if (follow.onResize(sticky.atEnd(), metricsOf(box))) sticky.pin();
    };

    const sizes = new ResizeObserver(resized);
    // Content can grow without changing the box's own size, so each child is observed as well, and
    // the set is rebuilt when children come or go.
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
    remember();

    const ends = new AbortController();
    const on = { signal: ends.signal, passive: true };
    const gesture = () => follow.gesture();
    box.addEventListener('wheel', gesture, on);
    box.addEventListener('touchmove', gesture, on);
    // Load events of images don't bubble, so they reach the box only in the capture phase.
    box.addEventListener('load', resized, { ...on, capture: true });
    box.addEventListener('keydown', (event) => SCROLL_KEYS.has(event.key) && follow.gesture(), on);
    box.addEventListener(
      'pointerdown',
      (event) => {
        follow.drag(true);
        const row = event.target instanceof Element ? event.target.closest(ROW) : null;
        pressed = row ? { row, offset: offsetOf(row), at: Date.now() } : null;
      },
      on,
    );
    const drop = () => follow.dragging && follow.drag(false);
    window.addEventListener('pointerup', drop, on);
    window.addEventListener('pointercancel', drop, on);
    box.addEventListener(
      'scroll',
      () => {
        clearTimeout(timer);
        // Each scroll event starts the wait again, so the rows are measured once, 120 ms after the
        // last one.
        timer = setTimeout(remember, ANCHOR_REFRESH_MS);
      },
      on,
    );
    return () => {
      ends.abort();
      clearTimeout(timer);
      sizes.disconnect();
      children.disconnect();
    };
  }, [boxRef, follow, sticky]);

  useEffect(() => {
    if (!shortcut) return;
    const mac = isMacPlatform();
    const onKey = (event: KeyboardEvent) => {
      if (event.defaultPrevented || event.isComposing || !isJumpShortcut(event, mac)) return;
      const target = event.target instanceof Element ? event.target : null;
      // With "window", the shortcut works everywhere except inside a `.panel`; with a ref, only
      // inside that element.
      const inScope =
        shortcut === 'window' ? !target?.closest('.panel') : (shortcut.current?.contains(target) ?? false);
      if (!inScope || isBusyField(target) || document.querySelector(OPEN_LAYER)) return;
      event.preventDefault();
      sticky.jump();
    };
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  }, [shortcut, sticky]);

  return { state, ...sticky };
}
