/** Events of the page and the system that mascots depend on. All mascots of a page share one listener for each. */

const COVERED_MARK = 'data-aria-hidden';
/**
 * The shortest time between two reports of a moving pointer, in ms.
 */
const POINTER_MS = 1000;

/**
 * Turns one source of events into a subscription for many listeners. `start` runs for the first
 * listener and returns the function that ends it, which runs when the last listener leaves. A
 * later listener starts the source anew.
 */
function shared(start: (tell: () => void) => () => void): (listener: () => void) => () => void {
  const listeners = new Set<() => void>();
  let stop: (() => void) | undefined;
  const notify = () => {
    // The loop runs over a copy, so listeners that subscribe or leave during a round don't change
    // that round.
    for (const listener of [...listeners]) listener();
  };
  return (listener) => {
    listeners.add(listener);
    // The listener is already in the set here, so it would hear even a source that tells something
    // while it starts.
    stop ??= start(notify);
    return () => {
      listeners.delete(listener);
      if (listeners.size > 0) return;
      stop?.();
      // Without this reset, `??=` would see the old function and never start the source again.
      stop = undefined;
    };
  };
}

/**
 * The mark can change on any ancestor of any mascot, so one observer watches the whole document,
 * but for this attribute only.
 */
export const onCoverChange = shared((tell) => {
  const observer = new MutationObserver(tell);
  observer.observe(document, { attributes: true, attributeFilter: [COVERED_MARK], subtree: true });
  return () => observer.disconnect();
});

/**
 * The mark alone isn't enough: an open dialog must exist too. An element that isn't attached yet,
 * given as null, counts as uncovered.
 */
export function isCovered(element: Element | null): boolean {
  if (!element?.closest(`[${COVERED_MARK}="true"]`)) return false;
  return document.querySelector(':is([role="dialog"],[role="alertdialog"])[data-state="open"]') !== null;
}

export const onPointerRoams = shared((tell) => {
  // The first movement is thus reported at once. After a report at 5000 ms, one at 5999 is dropped
  // and one at 6000 passes.
  let last = Number.NEGATIVE_INFINITY;
  const moved = () => {
    const now = performance.now();
    if (now - last < POINTER_MS) return;
    last = now;
    tell();
  };
  window.addEventListener('pointermove', moved, { passive: true });
  return () => window.removeEventListener('pointermove', moved);
});

/**
 * Visibility and focus share one subscription, so a listener must read the current values itself
 * to learn what changed.
 */
export const onWindowChange = shared((tell) => {
  document.addEventListener('visibilitychange', tell);
  window.addEventListener('focus', tell);
  window.addEventListener('blur', tell);
  return () => {
    document.removeEventListener('visibilitychange', tell);
    window.removeEventListener('focus', tell);
    window.removeEventListener('blur', tell);
  };
});

export const isWindowVisible = (): boolean => !document.hidden;
/**
 * A hidden page doesn't count as focused, whatever `hasFocus` returns.
 */
export const isWindowFocused = (): boolean => !document.hidden && document.hasFocus();

/** Created once for the whole page: hundreds of mascots read it whenever their state changes. */
const reducedQuery = typeof matchMedia === 'function' ? matchMedia('(prefers-reduced-motion: reduce)') : null;

/**
 * Where `matchMedia` doesn't exist, motion counts as not reduced, and `onReducedMotion` has
 * nothing to report.
 */
export const isMotionReduced = (): boolean => reducedQuery?.matches ?? false;

export const onReducedMotion = shared((tell) => {
  reducedQuery?.addEventListener('change', tell);
  return () => reducedQuery?.removeEventListener('change', tell);
});
