import { useEffect, useRef, useState } from 'react';

/**
 * Loads at once, and anew for another `subject`. Loads may overtake each other: after every wait, `work` asks
 * `isLatest` whether its answer still counts. `overtake` is for whoever knows something newer.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: the subject says when
  useEffect(() => {
    void loads.load();
    return loads.overtake;
  }, [subject]);
  return loads;
}
