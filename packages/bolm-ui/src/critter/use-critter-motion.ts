/*
 * Gathers everything that affects a mascot's motion and has `critterMotionFor` turn it into one
 * answer. The mode, the system's setting, the window and covering dialogs are read as external
 * stores, while hovering and freshness are kept as state of each mascot. The caller must put the
 * returned `ref` on the mascot's element, since covering and hovering are found from its place in
 * the page. In lively mode, the hook sets no timer and listens neither for hovering nor for
 * covering, because the decision doesn't use them there.
 */
import { type RefCallback, useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import {
  critterMotionFor,
  FRESH_MS,
  type MotionMode,
  onMotionMode,
  readMotionMode,
  SMALL_CRITTER_PX,
} from './motion';
import {
  isCovered,
  isMotionReduced,
  isWindowFocused,
  isWindowVisible,
  onCoverChange,
  onPointerRoams,
  onReducedMotion,
  onWindowChange,
} from './surroundings';

/**
 * Hovering anywhere on the control around a mascot counts as hovering over the mascot, which may
 * be tiny.
 */
const HOVER_AREA =
  'button, a, [role="button"], [role="option"], [role="menuitem"], .bw-sidebar-item, .bw-catdock-tab';

/**
 * A subscription that never reports. It is defined once out here because `useSyncExternalStore`
 * subscribes again whenever it gets a different function.
 */
const nothing = () => () => {};

export const useMotionMode = (): MotionMode => useSyncExternalStore(onMotionMode, readMotionMode);
export const useReducedMotion = (): boolean => useSyncExternalStore(onReducedMotion, isMotionReduced);

/** `fresh` is true for `FRESH_MS` after a change of state or a call of `renew`. In lively mode, it is always true. */
function useFresh(state: string, saving: boolean): [boolean, () => void] {
  // `count` numbers the periods of freshness, and `ended` holds the number of the last one that
  // ran out. At first they are 0 and -1, so a new mascot is fresh. After the timer both are 0, and
  // a change of state makes the count 1, which is fresh again.
  const [start, setStart] = useState({ state, count: 0 });
  const [ended, setEnded] = useState(-1);
  let current = start;
  // The state is compared during the render, not in an effect, so a mascot doesn't show a stale,
  // motionless result first. `current` carries the new count through this pass.
  if (start.state !== state) {
    current = { state, count: start.count + 1 };
    setStart(current);
  }
  const { count } = current;
  // A new count clears the running timer, so each renewal gets the full period.
  useEffect(() => {
    if (!saving) return;
    const timer = setTimeout(() => setEnded(count), FRESH_MS);
    return () => clearTimeout(timer);
  }, [count, saving]);
  // The function keeps its identity, so effects that depend on it don't run again with every
  // render.
  const renew = useCallback(() => setStart((last) => ({ ...last, count: last.count + 1 })), []);
  return [!saving || ended !== count, renew];
}

export function useCritterMotion({
  size,
  state,
  still = false,
  follow = false,
  windowMode = 'focus',
}: {
  size: number;
  state: string;
  still?: boolean;
  /** The mascot's eyes follow the pointer. */
  follow?: boolean;
  /** `visible`: a visible window counts as focused. For small windows, which never have the focus. */
  windowMode?: 'focus' | 'visible';
}): { ref: RefCallback<HTMLElement>; reduce: boolean; critterMotion: 'lite' | 'reduce' | undefined } {
  const mode = useMotionMode();
  const saving = mode === 'performance';
  const systemReduced = useReducedMotion();
  const element = useRef<HTMLElement>(null);
  const [attached, setAttached] = useState<HTMLElement | null>(null);
  // The node is stored twice: in a ref, which the snapshot for `covered` reads, and in state,
  // which causes a render and lets the hover effect run once the element exists.
  const ref = useCallback((node: HTMLElement | null) => {
    element.current = node;
    setAttached(node);
  }, []);

  const windowVisible = useSyncExternalStore(onWindowChange, isWindowVisible);
  const windowFocused = useSyncExternalStore(
    onWindowChange,
    windowMode === 'visible' ? isWindowVisible : isWindowFocused,
  );
  // Before the element is attached, the snapshot is false. The render that `setAttached` causes
  // reads it again, so a mascot that appears behind a dialog is noticed without a change of the
  // mark.
  const covered = useSyncExternalStore(
    saving ? onCoverChange : nothing,
    () => saving && isCovered(element.current),
  );
  const [fresh, renew] = useFresh(state, saving);
  const [hovered, setHovered] = useState(false);
  const large = size > SMALL_CRITTER_PX;

  useEffect(() => {
    if (!saving || !attached) return;
    const area = attached.closest(HOVER_AREA) ?? attached;
    const enter = () => setHovered(true);
    const leave = () => {
      setHovered(false);
      // A large mascot keeps moving for another period after the pointer leaves. For a small one,
      // a renewal could replay an old event such as `success`.
      if (large) renew();
    };
    area.addEventListener('pointerenter', enter);
    area.addEventListener('pointerleave', leave);
    return () => {
      area.removeEventListener('pointerenter', enter);
      area.removeEventListener('pointerleave', leave);
      // Once the listeners are gone, no `pointerleave` would clear the flag, and the mascot would
      // count as hovered for good.
      setHovered(false);
    };
  }, [attached, saving, large, renew]);

  // Only a large mascot that isn't held still gains from renewals by the pointer. Reports come at
  // most once a second, far within the eight seconds of a period, so a moving pointer keeps it
  // fresh.
  const follows = saving && follow && large && !still;
  useEffect(() => (follows ? onPointerRoams(renew) : undefined), [follows, renew]);

  const motion = critterMotionFor({
    mode,
    size,
    state,
    still,
    hovered,
    windowVisible,
    windowFocused,
    covered,
    fresh,
    systemReduced,
  });
  // Full motion becomes `undefined`, so callers see a value only when motion is restricted.
  return { ref, reduce: motion === 'reduce', critterMotion: motion === 'full' ? undefined : motion };
}
