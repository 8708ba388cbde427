import { serviceNow } from '@shared/service-clock';
import { useEffect, useState } from 'react';
import type { Span } from './folds';

const fromNow = (): Span[] => (document.hidden ? [] : [[serviceNow(), Number.POSITIVE_INFINITY]]);

/** When the window was in sight since the list was opened, by the clock that has dated the messages. */
export function useWatched(): readonly Span[] {
  const [spans, setSpans] = useState(fromNow);
  useEffect(() => {
    const note = () => {
      const now = serviceNow();
      setSpans((before) => [...before.map(([from, to]): Span => [from, Math.min(to, now)]), ...fromNow()]);
    };
    document.addEventListener('visibilitychange', note);
    return () => document.removeEventListener('visibilitychange', note);
  }, []);
  return spans;
}
