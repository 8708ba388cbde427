import { useEffect, useRef } from 'react';
import { writtenSoFar } from '@/lib/writing';

/** Longer than a double click. */
const READ_MS = 700;

/**
 * Whether a message has only just appeared. A press so soon can't be an answer to it, unless the person has written
 * something since, and another try would replace what the message warns of.
 */
export function useUnread(message: unknown): () => boolean {
  const came = useRef({ at: 0, written: 0 });
  useEffect(() => {
    if (message !== null) came.current = { at: performance.now(), written: writtenSoFar() };
  }, [message]);
  return () => {
    const { at, written } = came.current;
    return message !== null && writtenSoFar() === written && performance.now() - at < READ_MS;
  };
}
