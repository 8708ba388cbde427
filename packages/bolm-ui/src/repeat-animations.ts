/*
 * While anything moves, the browser renders every frame, and an agent may work for hours. The animations that show
 * its work therefore play for a moment and pause. All of them share one timer, so that they pause together.
 */

const BOUT_EVERY_MS = 8000;

/** Element → whether to repeat its descendants' animations too. Finding them is slow when a hundred agents work. */
const moving = new Map<Element, boolean>();
let clock: ReturnType<typeof setInterval> | undefined;

function startBout(): void {
  // Finds all animations before it plays the first: after a change, each `getAnimations` would recalculate the styles.
  const ended = [...moving].flatMap(([element, subtree]) =>
    element.getAnimations({ subtree }).filter(({ playState }) => playState === 'finished'),
  );
  for (const animation of ended) animation.play();
}

/**
 * Repeats the element's animations with pauses between them, until the returned function is called. Their CSS must
 * let them end, with the fill mode `forwards`: otherwise `getAnimations` doesn't return finished ones.
 */
export function repeatAnimations(element: Element | null, withParts = false): () => void {
  // As a `ref` that returns a function, it never receives null from React, although the type allows it.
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
