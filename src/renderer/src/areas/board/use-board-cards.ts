import { useEffect, useRef, useState } from 'react';
import type { BoardCard } from '@/lib/records/board';
import { onBoardChanged } from '@/store/board';
import { getApi } from '@/store/state';

/**
 * Returns the cards of the board, or null until the first load succeeds. `load` never rejects, so that a failed reload
 * doesn't look like a failure of the change before it. Only the newest request counts.
 */
export function useBoardCards(initial: BoardCard[] | null = null) {
  const [board, setBoard] = useState<{ cards: BoardCard[] | null; error: unknown }>({
    cards: initial,
    error: null,
  });
  const requests = useRef(0);
  useEffect(() => () => void requests.current++, []);

  const [load] = useState(() => async (): Promise<BoardCard[] | null> => {
    const request = ++requests.current;
    try {
      const cards = await getApi()!.listBoard();
      if (request === requests.current) setBoard({ cards, error: null });
      return cards;
    } catch (error) {
      if (request === requests.current) setBoard((now) => ({ ...now, error }));
      return null;
    }
  });
  return { ...board, load, forgetError: () => setBoard((now) => ({ ...now, error: null })) };
}

const FIRST_RETRY_MS = 5000;

/** Retries at growing intervals for as long as there is a failure. */
export function useRetries(failure: unknown, load: () => Promise<unknown>): void {
  const tries = useRef(0);
  useEffect(() => {
    if (!failure) {
      tries.current = 0;
      return;
    }
    const timer = setTimeout(load, FIRST_RETRY_MS * 2 ** Math.min(tries.current++, 4));
    return () => clearTimeout(timer);
  }, [failure, load]);
}

/** Calls `reload` once the board has stopped changing for `delay` milliseconds. */
export function useBoardChanges(reload: () => void, delay: number, alsoOnFocus = false): void {
  const act = useRef(reload);
  act.current = reload;
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const hear = () => {
      clearTimeout(timer);
      timer = setTimeout(() => act.current(), delay);
    };
    const stop = onBoardChanged(hear);
    if (alsoOnFocus) window.addEventListener('focus', hear);
    return () => {
      clearTimeout(timer);
      stop();
      window.removeEventListener('focus', hear);
    };
  }, [delay, alsoOnFocus]);
}
