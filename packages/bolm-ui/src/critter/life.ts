/*
 * All mascots of a page share one timer and one pointer listener. Each stops when no mascot needs it any more, so a
 * page whose mascots stand still does no work.
 */

export interface Living {
  /** Plays a blink or the flick of an ear. */
  gesture(): void;
  /** Turns the eyes towards a point in window coordinates. */
  look(x: number, y: number): void;
  onScreen(visible: boolean): void;
}

/** The interval of gestures. Each time, at most one mascot moves, so a long list costs no more than a short one. */
const BEAT_MS = 4000;
/** With fewer mascots than this, some intervals pass without a gesture, so that a single mascot isn't restless. */
const BEATS_APART = 2;

const alive = new Set<Living>();
const followers = new Set<Living>();
const watched = new Map<Element, Living>();
let clock: ReturnType<typeof setInterval> | undefined;
let awaitsFrame = false;
let pointer = { x: 0, y: 0 };
let observer: IntersectionObserver | undefined;

function beat(): void {
  [...alive][Math.floor(Math.random() * Math.max(alive.size, BEATS_APART))]?.gesture();
}

export function live(critter: Living): () => void {
  alive.add(critter);
  clock ??= setInterval(beat, BEAT_MS);
  return () => {
    alive.delete(critter);
    if (alive.size > 0) return;
    clearInterval(clock);
    clock = undefined;
  };
}

function pointerMoved(event: PointerEvent): void {
  pointer = { x: event.clientX, y: event.clientY };
  if (awaitsFrame) return;
  awaitsFrame = true;
  requestAnimationFrame(() => {
    awaitsFrame = false;
    for (const critter of followers) critter.look(pointer.x, pointer.y);
  });
}

export function follow(critter: Living): () => void {
  if (followers.size === 0) window.addEventListener('pointermove', pointerMoved, { passive: true });
  followers.add(critter);
  return () => {
    followers.delete(critter);
    if (followers.size === 0) window.removeEventListener('pointermove', pointerMoved);
  };
}

/**
 * The margin lets mascots be drawn before they scroll into view. The function is outside `watchVisible` because a
 * closure there would keep its first element, and with it the whole page, in memory.
 */
const newObserver = () =>
  new IntersectionObserver(
    (entries) => {
      for (const entry of entries) watched.get(entry.target)?.onScreen(entry.isIntersecting);
    },
    { scrollMargin: '200px' },
  );

export function watchVisible(element: Element, critter: Living): () => void {
  if (typeof IntersectionObserver === 'undefined') {
    critter.onScreen(true);
    return () => {};
  }
  observer ??= newObserver();
  watched.set(element, critter);
  observer.observe(element);
  return () => {
    watched.delete(element);
    observer?.unobserve(element);
  };
}
