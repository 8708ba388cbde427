import { useRef, useState } from 'react';

/** One change at a time. It counts as done when the labels show it. */
export function useLabelActions(reload: () => Promise<void>) {
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<unknown>(null);
  const running = useRef(false);

  /** What `run` gives, or null when it was refused or has failed. */
  async function act<T>(run: () => Promise<T>): Promise<{ answer: T } | null> {
    if (running.current) return null;
    running.current = true;
    setBusy(true);
    setError(null);
    try {
      const answer = await run();
      await reload();
      return { answer };
    } catch (failure) {
      setError(failure);
      return null;
    } finally {
      running.current = false;
      setBusy(false);
    }
  }

  return { busy, error, setError, act };
}
