import { type RefObject, useEffect, useState } from 'react';
import type { Message } from '@/store/records';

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
  items: readonly Message[],
  /** A message that must be there, such as one that is jumped to. */
  neededId: string | null,
  top: RefObject<HTMLElement | null>,
): number {
  // Held by its message: what comes in above or below must not take a drawn row away.
  const [firstId, setFirstId] = useState<string>();
  const held = items.findLastIndex(({ id }) => id === firstId);
  const start = held < 0 ? Math.max(0, items.length - FIRST) : held;
  const needed = neededId === null ? -1 : items.findLastIndex(({ id }) => id === neededId);
  const from = needed < 0 || needed >= start ? start : Math.max(0, needed - CHUNK / 2);
  const first = items[from]?.id;
  if (first !== firstId) setFirstId(first);
  const next = items[Math.max(0, from - CHUNK)]?.id;

  useEffect(() => {
    const mark = top.current;
    if (from === 0 || !mark) return;
    const box = mark.closest('[data-scroll-box]');
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting) return;
        if (box) holdPlace(box);
        setFirstId(next);
      },
      { root: box, rootMargin: `${AHEAD_PX}px 0px 0px` },
    );
    observer.observe(mark);
    return () => observer.disconnect();
  }, [from, next, top]);
  return from;
}
