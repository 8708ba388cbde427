import { type RefCallback, useCallback } from 'react';

/** How long a button must be visible and stand still before it accepts a click. */
const CONSENT_STEADY_MS = 700;

/** After this time, the animation that moved or revealed the button has ended. */
const SETTLE_MS = 250;

/** Shorter movements of the button are ignored: the observers can miss them, and the next click would be rejected. */
const MOVED_PX = 2;
/** The shortest interval at which the browser reports whether something covers an element. */
const LOOK_MS = 100;
const STEPS = Array.from({ length: 1001 }, (_, step) => step / 1000);

/** Returns the centre, which doesn't move when a pressed button shrinks. */
const middleOf = ({ left, top, width, height }: DOMRectReadOnly) => ({
  x: left + width / 2,
  y: top + height / 2,
});

const isApart = (one: { x: number; y: number }, other: { x: number; y: number }) =>
  Math.abs(one.x - other.x) > MOVED_PX || Math.abs(one.y - other.y) > MOVED_PX;

/** Calls `restart` when the button moves. Unlike polling, observers cost nothing while everything stands still. */
function watchPlace(button: HTMLElement, restart: () => void) {
  const middle = () => middleOf(button.getBoundingClientRect());
  let at = middle();
  const take = () => {
    at = middle();
  };
  let place: IntersectionObserver | undefined;
  let settling: ReturnType<typeof setTimeout>;

  const look = () => {
    const now = middle();
    if (now.x === at.x && now.y === at.y) return;
    if (isApart(now, at)) {
      at = now;
      restart();
      frame();
    }
    settle();
  };
  /**
   * Checks again soon after a movement, then measures later movements from the new position. Otherwise, the next click
   * would be rejected for the last pixels of an animation, which the observers miss, or for several tiny movements.
   */
  const settle = () => {
    clearTimeout(settling);
    settling = setTimeout(() => {
      look();
      take();
      frame();
    }, SETTLE_MS);
  };
  /** Observes the area that the button covers now, to notice when the button moves out of it for any reason. */
  const frame = () => {
    place?.disconnect();
    const { left, top, right, bottom } = button.getBoundingClientRect();
    const margins = [top, innerWidth - right, innerHeight - bottom, left];
    const rootMargin = margins.map((each) => `${-Math.floor(each)}px`).join(' ');
    place = new IntersectionObserver(look, { rootMargin, threshold: STEPS });
    place.observe(button);
  };
  let inSight = true;
  /** Notices when the button becomes visible, which `place` can't observe. */
  const sight = new IntersectionObserver(
    (changes) => {
      inSight = changes.at(-1)!.isIntersecting;
      look();
    },
    { threshold: [0, 0.5, 1] },
  );
  /** Notices when the button shrinks. `place` only notices when the button leaves the area that it covered. */
  const size = new ResizeObserver(() => {
    look();
    frame();
  });
  frame();
  settle();
  sight.observe(button);
  size.observe(button);
  window.addEventListener('resize', frame);
  return {
    /** Checks for a movement that the observers haven't reported yet. */
    look,
    /** Measures later movements from the current position, so that ignored ones don't add up and reject a click. */
    take,
    isInSight: () => inSight,
    end: () => {
      clearTimeout(settling);
      place?.disconnect();
      sight.disconnect();
      size.disconnect();
      window.removeEventListener('resize', frame);
    },
  };
}

/** Returns whether another element would receive a click on the button's centre or near its corners. */
function isCovered(button: HTMLElement): boolean {
  const { left, top, width, height } = button.getBoundingClientRect();
  const takes = (x: number, y: number) => {
    const hit = document.elementFromPoint(left + width * x, top + height * y);
    return hit !== null && !button.contains(hit) && !hit.contains(button);
  };
  return takes(0.5, 0.5) || [0.1, 0.9].some((x) => takes(x, 0.2) || takes(x, 0.8));
}

/** Calls `uncovered` when an element that covered the button disappears, since the button is then new to the person. */
function watchCovers(button: HTMLElement, uncovered: () => void) {
  let covered: ReturnType<typeof setInterval> | undefined;
  const forget = () => {
    clearInterval(covered);
    covered = undefined;
  };
  const look = () => {
    if (isCovered(button)) covered ??= setInterval(look, LOOK_MS);
    else if (covered) {
      forget();
      uncovered();
    }
  };
  // The observer soon reports that the button is covered, but not that it is free again, unless something is rendered.
  const options = { threshold: 0, trackVisibility: true, delay: LOOK_MS };
  const observer = new IntersectionObserver(look, options);
  observer.observe(button);
  return {
    /** Returns whether the button was covered, and resets this: a second click on its visible part is accepted. */
    wasCovered: () => {
      const before = covered !== undefined;
      forget();
      return before;
    },
    end: () => {
      observer.disconnect();
      forget();
    },
  };
}

function refuseHastyPresses(button: HTMLButtonElement): () => void {
  let since = performance.now();
  /** The current click or key press began too early. */
  let hasty = false;
  /** The key was pressed on this button, not on the element that had the focus before. */
  let ownKey = false;
  const restart = () => {
    since = performance.now();
  };
  const place = watchPlace(button, restart);
  const covers = watchCovers(button, restart);
  const isHasty = () => {
    place.look();
    if (covers.wasCovered()) restart();
    return performance.now() - since < CONSENT_STEADY_MS;
  };
  const begin = () => {
    const early = isHasty();
    place.take();
    return early;
  };

  /** When the page last focused the button by itself. Unlike after the Tab key, no element had the focus before. */
  let givenFocusAt = Number.NEGATIVE_INFINITY;
  let pointer: { x: number; y: number } | undefined;
  const ending = new AbortController();
  const follow = ({ screenX, screenY }: PointerEvent) => {
    pointer = { x: screenX, y: screenY };
  };
  const anywhere = { capture: true, passive: true, signal: ending.signal };
  window.addEventListener('pointermove', follow, anywhere);
  window.addEventListener('pointerdown', follow, anywhere);
  const on = <K extends keyof HTMLElementEventMap>(type: K, hear: (event: HTMLElementEventMap[K]) => void) =>
    button.addEventListener(type, hear, { capture: true, signal: ending.signal });
  on('pointerdown', () => {
    hasty = begin();
  });
  // An element above the button has disappeared, and the pointer is over the button without having moved.
  on('pointerenter', ({ pointerType, screenX, screenY }) => {
    if (pointerType === 'mouse' && pointer?.x === screenX && pointer.y === screenY) restart();
  });
  on('focus', ({ relatedTarget }) => {
    if (!relatedTarget) givenFocusAt = performance.now();
  });
  on('keydown', ({ key, repeat }) => {
    if (repeat) hasty ||= !ownKey;
    else {
      ownKey = true;
      hasty = begin() || performance.now() - givenFocusAt < CONSENT_STEADY_MS;
      // New messages can push a button out of sight while it has the focus. The person must see it again first.
      if (!place.isInSight() && (key === 'Enter' || key === ' ')) {
        hasty = true;
        button.scrollIntoView({ block: 'center' });
      }
    }
  });
  on('blur', () => {
    hasty = false;
    ownKey = false;
  });
  on('click', (event) => {
    // Enter in a field of the same form always counts: the person means what they have written.
    const field = document.activeElement;
    const fromField = event.detail === 0 && field?.matches('input') && button.form?.contains(field);
    if (fromField || !(hasty || isHasty())) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  });
  document.addEventListener('visibilitychange', restart, { signal: ending.signal });
  return () => {
    ending.abort();
    place.end();
    covers.end();
  };
}

/**
 * Protects a button with which a person allows something. It ignores clicks by pointer, key or screen reader until it
 * has been visible and still for `CONSENT_STEADY_MS`. Otherwise, a click could hit a button that has just moved under
 * the pointer. The button looks as usual, and people who read before they click never notice. If the button has the
 * focus but is out of sight, the first key press only scrolls to it.
 *
 *     const steady = useIgnoreHastyClicks(request.id + request.text);
 *     <button ref={steady} onClick={allow}>
 *
 * `about` is what the person agrees to. When it changes, the time starts again. The page of a floating window can't
 * detect that the window was hidden or has moved on the screen, so it must include that in `about`. `ConsentButton` is
 * the kit's button with this built in.
 */
export function useIgnoreHastyClicks(about = ''): RefCallback<HTMLButtonElement> {
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `ref` function restarts the time
  return useCallback((button) => (button ? refuseHastyPresses(button) : undefined), [about]);
}
