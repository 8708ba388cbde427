import { useRef, useState } from 'react';

/** Runs one change of labels at a time, including the reload that shows it. */
export function useLabelActions(reload: () => Promise<void>) {
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<unknown>(null);
  const running = useRef(false);

  /** Returns the result of `run`, or null if it failed or another change is still running. */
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
