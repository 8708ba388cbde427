import { useState } from 'react';
import { useLoad } from './use-load';

/** Loads data that can be reloaded. Only the latest response counts, and a failure keeps the existing data. */
export function useLatestLoad<T>(subject: unknown, ask: () => Promise<T>) {
  const [data, setData] = useState<T | null>(null);
  const [failure, setFailure] = useState<unknown>(null);
  const { load } = useLoad(subject, async (isLatest) => {
    setFailure(null);
    try {
      const answer = await ask();
      if (isLatest()) setData(answer);
    } catch (error) {
      if (isLatest()) setFailure(error ?? new Error('failed'));
    }
  });
  return { data, setData, failure, load };
}
