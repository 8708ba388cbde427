import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import type { Message } from '@/lib/records/messages';
import { claimFreshMessage } from '@/store/conversations/fresh-messages';
import { useSeenWhileFocused } from './use-seen';

const WINDOW_MS = 12_000;
const HOLD_MS = 900;
const FADE_MS = 1400;

/** Highlights a message that has just arrived, until the person has seen it. */
export function useFreshHighlight(
  message: Message,
  openedAt: number,
  row: RefObject<HTMLElement | null>,
): 'on' | 'fade' | undefined {
  const [fresh, setFresh] = useState<'on' | 'fade'>();
  const claim = useEffectEvent(() => claimFreshMessage(message, openedAt, WINDOW_MS));
  // Not during rendering: only the first call of `claim` succeeds, and React may render a row twice before mounting it.
  useLayoutEffect(() => {
    if (claim()) setFresh('on');
  }, []);
  const seen = useSeenWhileFocused(row, fresh === 'on');
  useEffect(() => {
    if (!seen) return;
    const timers = [
      setTimeout(() => setFresh('fade'), HOLD_MS),
      setTimeout(() => setFresh(undefined), HOLD_MS + FADE_MS),
    ];
    return () => timers.forEach(clearTimeout);
  }, [seen]);
  return fresh;
}
