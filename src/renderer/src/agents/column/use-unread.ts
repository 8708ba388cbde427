import { useEffect, useRef } from 'react';

/** Longer than a double click. */
const READ_MS = 700;

/**
 * Whether a message has only just appeared. A press so soon can't be an answer to it, and another try would replace what
 * the message warns of.
 */
export function useUnread(message: unknown): () => boolean {
  const since = useRef(0);
  useEffect(() => {
    if (message !== null) since.current = performance.now();
  }, [message]);
  return () => message !== null && performance.now() - since.current < READ_MS;
}
