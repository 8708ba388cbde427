import { type RefObject, useEffect, useState } from 'react';
import type { Message } from '@/lib/records/messages';

/** The number of messages rendered at first: more than the tallest window shows. */
const FIRST = 30;
/** The number of older messages rendered each time the reader comes near them. */
const CHUNK = 60;
/** Older rows are rendered this far ahead of the reader. */
const AHEAD_PX = 2400;
/** If more messages than this are rendered while the reader is at the end of the list, the oldest rows are removed. */
const MOST_FOLLOWED = 240;
const FOLLOWED_PX = 15;

/**
 * Returns the index of the first message to render. A long list renders its end first and the rest as the reader comes
 * near, so opening it costs the same however much is loaded. Rendered rows stay while the person reads further up.
 */
export function useTail(
  items: readonly Message[],
  /** A message that must be rendered, such as the target of a jump. */
  neededId: string | null,
  top: RefObject<HTMLElement | null>,
): number {
  // Stores the first rendered message, not its index: messages added above or below must not remove a rendered row.
  const [{ message: first, whole }, setFirst] = useState<{ message?: Message; whole: boolean }>({
    whole: false,
  });
  let held = items.findLastIndex(({ id }) => id === first?.id);
  // A list reloaded around the reader's place may begin with a later message.
  if (held < 0 && first) held = items.findIndex(({ created_at }) => created_at >= first.created_at);
  let from = held < 0 ? items.length - FIRST : held;
  // A fully rendered list gets older messages only when the reader is near its top, so render some immediately.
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
