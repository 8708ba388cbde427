import { useState } from 'react';
import { useLoad } from '@/ui/use-load';

/** What is loaded again and again: the latest answer counts, and a failure keeps what is already there. */
export function useLatestLoad<T>(subject: unknown, ask: () => Promise<T>) {
  const [data, setData] = useState<T | null>(null);
  const [failure, setFailure] = useState<unknown>(null);
  const { load } = useLoad(subject, async (isLatest) => {
    try {
      const answer = await ask();
      if (!isLatest()) return;
      setData(answer);
      setFailure(null);
    } catch (error) {
      if (isLatest()) setFailure(error ?? new Error('failed'));
    }
  });
  return { data, failure, load };
}
