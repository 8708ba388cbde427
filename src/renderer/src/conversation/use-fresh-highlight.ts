/*
 * Marks a newly arrived message as "on", then "fade", then nothing. The countdown starts once at
 * least half of the row is visible in a focused window, so a message that arrives unseen keeps its
 * mark.
 */
import { type RefObject, useEffect, useState } from 'react';
import { claimFreshMessage } from '@/store/fresh-messages';
import type { Message } from '@/store/records';

const WINDOW_MS = 12_000;
const HOLD_MS = 900;
const FADE_MS = 1400;

/** A message that has just come in stands out until it has been seen. */
export function useFreshHighlight(
  message: Message,
  openedAt: number,
  row: RefObject<HTMLElement | null>,
): 'on' | 'fade' | undefined {
  const [fresh, setFresh] = useState<'on' | 'fade' | undefined>(() =>
    claimFreshMessage(message, openedAt, WINDOW_MS) ? 'on' : undefined,
  );
  const waiting = fresh === 'on';
  useEffect(() => {
    if (!waiting || !row.current) return;
    let visible = false;
    const timers: ReturnType<typeof setTimeout>[] = [];
    const check = () => {
      // Timers that exist mean the countdown has begun; it then runs on even if the row leaves the
      // view.
      if (!visible || timers.length > 0 || !document.hasFocus() || document.hidden) return;
      timers.push(
        setTimeout(() => setFresh('fade'), HOLD_MS),
        setTimeout(() => setFresh(undefined), HOLD_MS + FADE_MS),
      );
    };
    const observer = new IntersectionObserver(
      (entries) => {
        visible = entries.at(-1)!.intersectionRatio >= 0.5;
        check();
      },
      { threshold: 0.5 },
    );
    observer.observe(row.current);
    window.addEventListener('focus', check);
    document.addEventListener('visibilitychange', check);
    // The timers are left running on purpose: "fade" turns `waiting` false and triggers this
    // cleanup, while the second timer, due at 2300 ms, still has to remove the mark.
    return () => {
      observer.disconnect();
      window.removeEventListener('focus', check);
      document.removeEventListener('visibilitychange', check);
    };
  }, [waiting, row]);
  return fresh;
}
