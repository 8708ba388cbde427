/*
 * While anything moves, the page draws every frame, and an agent may work for hours: so what shows that it does
 * moves for a moment and rests. All share one clock, so that they rest together.
 */

const BOUT_EVERY_MS = 8000;

/** Each with whether its parts move too: to look for those is dear where a hundred agents work. */
const moving = new Map<Element, boolean>();
let clock: ReturnType<typeof setInterval> | undefined;

function startBout(): void {
  // All are asked before the first moves: the browser brings its styles up to date for each question after a change.
  const ended = [...moving].flatMap(([element, subtree]) =>
    element.getAnimations({ subtree }).filter(({ playState }) => playState === 'finished'),
  );
  for (const animation of ended) animation.play();
}

/**
 * Plays the element's own animations again and again, with rests between. Their style gives them an end, and
 * `forwards`, since the browser forgets those that leave nothing behind. Returns what ends it.
 */
export function moveInBouts(element: Element | null, withParts = false): () => void {
  // As a React ref, which never gets null from elements that are there, though its type says so.
  if (!element) return () => {};
  moving.set(element, withParts);
  clock ??= setInterval(startBout, BOUT_EVERY_MS);
  return () => {
    moving.delete(element);
    if (moving.size > 0) return;
    clearInterval(clock);
    clock = undefined;
  };
}
