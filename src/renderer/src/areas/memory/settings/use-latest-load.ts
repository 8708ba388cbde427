import { useRef, useState } from 'react';

/** What is loaded again and again: the latest answer counts, and a failure keeps what is already there. */
export function useLatestLoad<T>(ask: () => Promise<T>) {
  const [data, setData] = useState<T | null>(null);
  const [failure, setFailure] = useState<unknown>(null);
  const calls = useRef(0);
  const load = async (): Promise<void> => {
    calls.current += 1;
    const call = calls.current;
    try {
      const answer = await ask();
      if (call !== calls.current) return;
      setData(answer);
      setFailure(null);
    } catch (error) {
      if (call === calls.current) setFailure(error ?? new Error('failed'));
    }
  };
  return { data, failure, load };
}
