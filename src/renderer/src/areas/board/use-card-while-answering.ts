import { useCallback, useRef, useState } from 'react';
import type { BoardCard } from '@/lib/records/board';

/** Puts needs that have disappeared back in their places if the person is writing an answer to them. */
function withWritten(
  now: BoardCard | undefined,
  before: BoardCard | undefined,
  written: ReadonlySet<string>,
): BoardCard | undefined {
  if (!before || (now && now.id !== before.id)) return now;
  const kept = before.needs.filter(({ id }) => written.has(id));
  if (!now) return kept.length > 0 ? { ...before, needs: kept } : undefined;
  const gone = kept.filter(({ id }) => !now.needs.some((need) => need.id === id));
  const needs = [...now.needs];
  for (const need of gone) needs.splice(before.needs.indexOf(need), 0, need);
  return gone.length > 0 ? { ...now, needs } : now;
}

/**
 * Once somebody has answered a need, it disappears, and its card may too. This keeps both visible while the person is
 * writing an answer, so that they can finish and send it.
 */
export function useCardWhileAnswering(now: BoardCard | undefined) {
  const [written, setWritten] = useState<ReadonlySet<string>>(new Set());
  const last = useRef<BoardCard>(undefined);
  const card = withWritten(now, last.current, written);
  last.current = card;
  const noteWriting = useCallback((need: string, writing: boolean) => {
    setWritten((all) => new Set(writing ? [...all, need] : [...all].filter((id) => id !== need)));
  }, []);
  return { card, noteWriting };
}
