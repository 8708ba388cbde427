import { type RefObject, useEffect, useState } from 'react';

/** Rows drawn at first, and added with each step upwards. */
const CHUNK = 60;
/** How far ahead of the reader older rows are drawn. */
const AHEAD_PX = 2400;

/**
 * A long list draws its end first and the rest as the reader comes near: however much is loaded, opening costs
 * the same. Rows that were drawn stay, so there is never a gap to be seen.
 */
export function useTail(
  count: number,
  /** A row that must be there, such as one that is jumped to. */
  needed: number,
  top: RefObject<HTMLElement | null>,
): number {
  // Counted from the end: older rows that come in above change nothing.
  const [shown, setShown] = useState(CHUNK);
  const least = needed < 0 ? 0 : count - needed + CHUNK / 2;
  if (least > shown) setShown(least);
  const from = Math.max(0, count - Math.max(shown, least));

  useEffect(() => {
    const mark = top.current;
    if (from === 0 || !mark) return;
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (entry?.isIntersecting) setShown((last) => last + CHUNK);
      },
      { root: mark.closest('[data-scroll-box]'), rootMargin: `${AHEAD_PX}px 0px 0px` },
    );
    observer.observe(mark);
    return () => observer.disconnect();
  }, [from, top]);
  return from;
}
