import { useState } from 'react';
import { useLoad } from './use-load';

/** What is loaded again and again: the latest answer counts, and a failure keeps what is already there. */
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
