import { type RefObject, useEffect, useState } from 'react';
import type { Message } from '@/lib/records/messages';

/** More than the tallest window shows. */
const FIRST = 30;
/** Added with each step upwards. */
const CHUNK = 60;
/** How far ahead of the reader older rows are drawn. */
const AHEAD_PX = 2400;
/** A list that is followed lets its oldest rows go once it has so many. */
const MOST_FOLLOWED = 240;
const FOLLOWED_PX = 15;

/**
 * A long list draws its end first and the rest as the reader comes near: however much is loaded, opening costs
 * the same. Rows that were drawn stay while anyone reads further up, so there is never a gap to be seen.
 */
export function useTail(
  items: readonly Message[],
  /** A message that must be there, such as one that is jumped to. */
  neededId: string | null,
  top: RefObject<HTMLElement | null>,
): number {
  // Held by its message: what comes in above or below must not take a drawn row away.
  const [{ message: first, whole }, setFirst] = useState<{ message?: Message; whole: boolean }>({
    whole: false,
  });
  let held = items.findLastIndex(({ id }) => id === first?.id);
  // A list loaded anew around its reader may begin further down.
  if (held < 0 && first) held = items.findIndex(({ created_at }) => created_at >= first.created_at);
  let from = held < 0 ? items.length - FIRST : held;
  // Whoever has everything before them has asked for what comes in above.
  if (held > 0 && whole) from -= CHUNK;
  const needed = neededId === null ? -1 : items.findLastIndex(({ id }) => id === neededId);
  if (needed >= 0 && needed < from) from = needed - CHUNK / 2;
  from = Math.max(0, from);
  const startAt = (index: number) => setFirst({ message: items[index], whole: index === 0 });
  if (items[from]?.id !== first?.id || whole !== (from === 0)) startAt(from);

  const next = items[Math.max(0, from - CHUNK)];
  useEffect(() => {
    const mark = top.current;
    if (from === 0 || !mark) return;
    const observer = new IntersectionObserver(
      (entries) => entries.at(-1)?.isIntersecting && setFirst({ message: next, whole: false }),
      { root: mark.closest('[data-scroll-box]'), rootMargin: `${AHEAD_PX}px 0px 0px` },
    );
    observer.observe(mark);
    return () => observer.disconnect();
  }, [from, next, top]);

  useEffect(() => {
    const box = top.current?.closest('[data-scroll-box]');
    if (!box || neededId !== null || items.length - from <= MOST_FOLLOWED) return;
    if (box.scrollHeight - box.scrollTop - box.clientHeight > FOLLOWED_PX) return;
    setFirst({ message: items[items.length - FIRST - CHUNK], whole: false });
  }, [items, from, neededId, top]);
  return from;
}
