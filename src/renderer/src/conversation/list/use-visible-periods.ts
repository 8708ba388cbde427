import { serviceNow } from '@shared/service-clock';
import { useEffect, useState } from 'react';
import type { Span } from './folds';

const fromNow = (): Span[] => (document.hidden ? [] : [[serviceNow(), Number.POSITIVE_INFINITY]]);

/** Returns the periods in which the window was visible since the list was opened, by the service's clock. */
export function useVisiblePeriods(): readonly Span[] {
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
