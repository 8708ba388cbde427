import { isLayerOpen } from 'bolm-ui/open-layer';
import { type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { Message } from '@/lib/records/messages';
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
import { keepSelection } from './keep-selection';
import { ListAnchor, metricsOf } from './list-anchor';
import { distanceToEnd, ScrollFollow, SMOOTH_SCROLL_MS } from './scroll-follow';
import { watchList } from './watch-list';

const isBusyField = (target: EventTarget | null): boolean => {
  if (!(target instanceof HTMLElement)) return false;
  if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return target.value !== '';
  return target.isContentEditable && target.textContent !== '';
};

interface StickyOptions {
  /** Whether the list has newer pages that aren't loaded. */
  newer: boolean;
  /** Whether the list ends with the person's own unsent messages, even if newer pages are missing. */
  own?: boolean;
  shortcut?: 'window' | RefObject<HTMLElement | null>;
  /** Loads the newest messages when the person jumps to the end while newer pages are missing. */
  onJump?: () => void;
}

interface StickyScroll {
  state: FollowState;
  atEnd: () => boolean;
  onScroll: () => void;
  jump: (smooth?: boolean) => void;
  /** Marks the list as being at its end, without scrolling. */
  reset: () => void;
  release: () => void;
  /**
   * Call this in the update that changes rows. Other changes of the list are noticed before the next frame. After rows
   * were added at the start of a `stream`, pass that stream.
   */
  hold: (stream?: Element) => void;
}

/** Keeps a message list at its newest message while it grows, and keeps the reader's place when its width changes. */
export function useStickyScroll(
  boxRef: RefObject<HTMLElement | null>,
  items: readonly Message[],
  options: StickyOptions,
): StickyScroll {
  const { newer, own = false, shortcut } = options;
  const userId = useStore((state) => state.profile?.user.id);
  const [state, setState] = useState(() => startFollow(items.at(-1)?.id ?? null));
  const latest = useRef({ state, newer, own, onJump: options.onJump });
  latest.current.newer = newer;
  latest.current.own = own;
  latest.current.onJump = options.onJump;
  const [follow] = useState(() => new ScrollFollow());
  const anchor = useRef<ListAnchor>(null);

  const sticky = useMemo(() => {
    const set = (next: FollowState) => {
      if (next === latest.current.state) return;
      latest.current.state = next;
      setState(next);
    };
    const look = (distance: number, viewport: number) =>
      set(followScroll(latest.current.state, distance, viewport, latest.current.newer));
    const atEnd = () => {
      const { state, newer, own } = latest.current;
      return state.atEnd && (!newer || own);
    };
    const hold = (stream?: Element) => {
      if (!stream) anchor.current?.noteJump();
      anchor.current?.hold(stream);
    };
    return {
      set,
      hold,
      atEnd,
      settle: () => {
        const metrics = metricsOf(boxRef.current!);
        look(distanceToEnd(metrics), metrics.viewport);
      },
      reset: () => {
        anchor.current?.letGo();
        set(followEnd(latest.current.state));
      },
      release: () => {
        anchor.current?.letGo();
        set(leaveEnd(latest.current.state));
      },
      onScroll: () => {
        const box = boxRef.current;
        if (!box) return;
        const metrics = metricsOf(box);
        const seen = follow.onScroll(atEnd(), metrics);
        if (!seen) return;
        look(seen.distance, metrics.viewport);
        if (seen.pin) hold();
      },
      jump: (smooth = true) => {
        const box = boxRef.current;
        set(followEnd(latest.current.state));
        if (latest.current.newer && latest.current.onJump) return latest.current.onJump();
        if (!box) return;
        const calm = !smooth || matchMedia('(prefers-reduced-motion: reduce)').matches;
        follow.smooth(calm ? 0 : SMOOTH_SCROLL_MS);
        if (calm) anchor.current?.goToEnd();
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

  // biome-ignore lint/correctness/useExhaustiveDependencies: `newer` decides if the end is the newest message
  useEffect(() => sticky.onScroll(), [newer, sticky]);

  useLayoutEffect(() => {
    if (!boxRef.current) return;
    anchor.current = new ListAnchor(boxRef.current, follow, sticky);
    return watchList(boxRef.current, follow, anchor.current);
  }, [boxRef, follow, sticky]);

  useEffect(() => {
    if (boxRef.current) return keepSelection(boxRef.current, follow);
  }, [boxRef, follow]);

  useEffect(() => {
    if (!shortcut) return;
    const mac = isMacPlatform();
    const onKey = (event: KeyboardEvent) => {
      if (event.defaultPrevented || !isJumpShortcut(event, mac)) return;
      const target = event.target instanceof Element ? event.target : null;
      const inScope =
        shortcut === 'window' ? !target?.closest('.panel') : (shortcut.current?.contains(target) ?? false);
      if (!inScope || isBusyField(target) || isLayerOpen()) return;
      event.preventDefault();
      sticky.jump();
    };
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  }, [shortcut, sticky]);

  return { state, ...sticky };
}
