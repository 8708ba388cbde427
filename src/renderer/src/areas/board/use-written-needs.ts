import { useCallback, useRef, useState } from 'react';
import type { BoardCard } from '@/lib/records/board';

/** The card with those of its needs back in their places that went although somebody writes an answer to them. */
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
 * A need goes once anybody has answered it, and some cards with it. What the person is writing there stays in sight,
 * so that the rest of their sentence has a place and they can still send it.
 */
export function useWrittenNeeds(now: BoardCard | undefined) {
  const [written, setWritten] = useState<ReadonlySet<string>>(new Set());
  const last = useRef<BoardCard>(undefined);
  const card = withWritten(now, last.current, written);
  last.current = card;
  const noteWriting = useCallback((need: string, writing: boolean) => {
    setWritten((all) => new Set(writing ? [...all, need] : [...all].filter((id) => id !== need)));
  }, []);
  return { card, noteWriting };
}
