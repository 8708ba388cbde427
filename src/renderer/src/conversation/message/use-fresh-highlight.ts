import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import type { Message } from '@/lib/records/messages';
import { claimFreshMessage } from '@/store/conversations/fresh-messages';
import { useSeenWhileFocused } from './use-seen';

const WINDOW_MS = 12_000;
const HOLD_MS = 900;
const FADE_MS = 1400;

/** A message that has just come in stands out until it has been seen. */
export function useFreshHighlight(
  message: Message,
  openedAt: number,
  row: RefObject<HTMLElement | null>,
): 'on' | 'fade' | undefined {
  const [fresh, setFresh] = useState<'on' | 'fade'>();
  const claim = useEffectEvent(() => claimFreshMessage(message, openedAt, WINDOW_MS));
  // Not while drawing: React may draw a row twice before it stands.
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
