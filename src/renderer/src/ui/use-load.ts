import { useEffect, useRef, useState } from 'react';

/**
 * Loads immediately, and again for each new `subject`. Because loads can overlap, `work` must check with `isLatest`
 * after each wait whether its result still counts. `overtake` makes running loads outdated without a new one.
 */
export function useLoad<T>(subject: unknown, work: (isLatest: () => boolean) => Promise<T>) {
  const current = useRef(work);
  current.current = work;
  const last = useRef(0);
  const [loads] = useState(() => ({
    load: () => {
      const own = ++last.current;
      return current.current(() => own === last.current);
    },
    overtake: () => {
      last.current += 1;
    },
  }));
  // biome-ignore lint/correctness/useExhaustiveDependencies: loads again for a new subject
  useEffect(() => {
    void loads.load();
    return loads.overtake;
  }, [subject]);
  return loads;
}
