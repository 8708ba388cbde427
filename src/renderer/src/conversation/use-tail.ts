import { type RefObject, useEffect, useState } from 'react';

/** More than the tallest window shows. */
const FIRST = 30;
/** Added with each step upwards. */
const CHUNK = 60;
/** How far ahead of the reader older rows are drawn. */
const AHEAD_PX = 2400;

/** At the very top the browser doesn't keep the reader's place while something comes in above. */
export function holdPlace(box: Element): void {
  if (box.scrollTop < 1) box.scrollTop = 1;
}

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
  const [shown, setShown] = useState(FIRST);
  const least = needed < 0 ? 0 : count - needed + CHUNK / 2;
  if (least > shown) setShown(least);
  const from = Math.max(0, count - Math.max(shown, least));

  useEffect(() => {
    const mark = top.current;
    if (from === 0 || !mark) return;
    const box = mark.closest('[data-scroll-box]');
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting) return;
        if (box) holdPlace(box);
        setShown((last) => last + CHUNK);
      },
      { root: box, rootMargin: `${AHEAD_PX}px 0px 0px` },
    );
    observer.observe(mark);
    return () => observer.disconnect();
  }, [from, top]);
  return from;
}
