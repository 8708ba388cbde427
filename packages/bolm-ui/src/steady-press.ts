import { type RefCallback, useCallback } from 'react';

/** How long a button has to stand still in sight before a press can be meant for it. */
const CONSENT_STEADY_MS = 700;

/** After this long, what brought the button into sight or moved it is over. */
const SETTLE_MS = 250;

/** More than can happen without the observers telling of it: else a press would be the first to find out. */
const MOVED_PX = 2;
/** As often as the browser says whether anything lies above an element. */
const LOOK_MS = 100;
const STEPS = Array.from({ length: 1001 }, (_, step) => step / 1000);

/** The middle: a pressed button shrinks around it, which isn't moving. */
const middleOf = ({ left, top, width, height }: DOMRectReadOnly) => ({
  x: left + width / 2,
  y: top + height / 2,
});

const isApart = (one: { x: number; y: number }, other: { x: number; y: number }) =>
  Math.abs(one.x - other.x) > MOVED_PX || Math.abs(one.y - other.y) > MOVED_PX;

/** The observers tell nothing while all stands still, so this costs nothing then, unlike looking again and again. */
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
   * The observers miss the last pixels of an animation, and a step too small to count stays in the reckoning. Without
   * this look, the press would find them.
   */
  const settle = () => {
    clearTimeout(settling);
    settling = setTimeout(() => {
      look();
      take();
      frame();
    }, SETTLE_MS);
  };
  /** Hears of it when the button leaves the spot where it stands, whatever moved it. */
  const frame = () => {
    place?.disconnect();
    const { left, top, right, bottom } = button.getBoundingClientRect();
    const margins = [top, innerWidth - right, innerHeight - bottom, left];
    const rootMargin = margins.map((each) => `${-Math.floor(each)}px`).join(' ');
    place = new IntersectionObserver(look, { rootMargin, threshold: STEPS });
    place.observe(button);
  };
  /** Hears of it when the button comes into sight, where the other one can't look. */
  const sight = new IntersectionObserver(look, { threshold: [0, 0.5, 1] });
  /** A button that shrinks stays within the spot: the observer above can't tell. */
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
    /** What the observers haven't told yet. */
    look,
    /** Forgets a step too small to count. With what a press moves, it would count after all. */
    take,
    end: () => {
      clearTimeout(settling);
      place?.disconnect();
      sight.disconnect();
      size.disconnect();
      window.removeEventListener('resize', frame);
    },
  };
}

/** Whether something else would take a press on the button's middle, its ends or its corners. */
function isCovered(button: HTMLElement): boolean {
  const { left, top, width, height } = button.getBoundingClientRect();
  const takes = (x: number, y: number) => {
    const hit = document.elementFromPoint(left + width * x, top + height * y);
    return hit !== null && !button.contains(hit) && !hit.contains(button);
  };
  return takes(0.5, 0.5) || [0.1, 0.9].some((x) => takes(x, 0.2) || takes(x, 0.8));
}

/** What lies above the button takes the presses until it goes by itself: the button then comes into sight anew. */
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
  // It tells soon of what has come, but of what has gone only when something else is drawn later.
  const options = { threshold: 0, trackVisibility: true, delay: LOOK_MS };
  const observer = new IntersectionObserver(look, options);
  observer.observe(button);
  return {
    /** As far as anybody has told. Who presses what is left to see of the button is heard the next time. */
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
  /** The press under way began too early. */
  let hasty = false;
  /** The key went down on this button, not on what had the focus before. */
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

  /** Nobody had the focus before, so it came back by itself rather than by a key. */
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
  // Something that lay above has gone, and left the button to a pointer that rests.
  on('pointerenter', ({ pointerType, screenX, screenY }) => {
    if (pointerType === 'mouse' && pointer?.x === screenX && pointer.y === screenY) restart();
  });
  on('focus', ({ relatedTarget }) => {
    if (!relatedTarget) givenFocusAt = performance.now();
  });
  on('keydown', ({ repeat }) => {
    if (repeat) hasty ||= !ownKey;
    else {
      ownKey = true;
      hasty = begin() || performance.now() - givenFocusAt < CONSENT_STEADY_MS;
    }
  });
  on('blur', () => {
    hasty = false;
    ownKey = false;
  });
  on('click', (event) => {
    // Enter in a field of the same form is meant for what the person has written.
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
 * For every button by which a person allows something: it takes no press, by pointer, key or screen reader, until it
 * has stood still in sight for `CONSENT_STEADY_MS`. Else a click meant for one thing allows another that has slipped
 * under the pointer. Nothing shows, and who reads before pressing never notices.
 *
 *     const steady = useSteadyPress(request.id + request.text);
 *     <button ref={steady} onClick={allow}>
 *
 * `about` is what the press agrees to; when it changes, the button counts as new. A window that stays loaded while it
 * is hidden, or moves on the screen, puts that into `about` as well: a page can't see it. `ConsentButton` is the kit's
 * button with this built in.
 */
export function useSteadyPress(about = ''): RefCallback<HTMLButtonElement> {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another ref starts over
  return useCallback((button) => (button ? refuseHastyPresses(button) : undefined), [about]);
}
