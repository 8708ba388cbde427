/*
 * One clock and one pointer listener serve every mascot of a page. Each stops with its last user, so a page
 * whose mascots all rest does nothing at all.
 */

export interface Living {
  /** A blink or the flick of an ear. */
  gesture(): void;
  /** The pointer, in window coordinates. */
  look(x: number, y: number): void;
  onScreen(visible: boolean): void;
}

/** One mascot stirs at each beat, however many there are, so a long list costs no more than a short one. */
const BEAT_MS = 4000;
/** With few mascots on the page some beats pass, or they would blink without end. */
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
 * Somewhat ahead, so that a list that scrolls finds its mascots drawn. Made out here: a function that knows an element
 * would keep the first one for ever, and the page around it.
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
