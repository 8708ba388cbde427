import { useEffect, useRef } from 'react';
import { editCount } from '@/lib/writing';

/** How long a new message counts as unread. Longer than a double click. */
const READ_MS = 700;

/**
 * Returns a function that tells whether `message` has only just appeared. A click at that moment, such as the second of
 * a double click, isn't a reaction to the message and must not repeat the action. After new input, every click counts.
 */
export function useJustAppeared(message: unknown): () => boolean {
  const came = useRef({ at: 0, written: 0 });
  useEffect(() => {
    if (message !== null) came.current = { at: performance.now(), written: editCount() };
  }, [message]);
  return () => {
    const { at, written } = came.current;
    return message !== null && editCount() === written && performance.now() - at < READ_MS;
  };
}
