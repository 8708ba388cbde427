/*
 * Shows nothing for the first 180 ms of a load, then the placeholder, and the children whenever
 * `loading` is false.
 */
import { type ReactNode, useEffect, useState } from 'react';

/** Shorter loads show no placeholder, because it would only flash. */
const SHOW_DELAY_MS = 180;

interface LoadingSwitchProps {
  loading: boolean;
  placeholder: ReactNode;
  children: ReactNode;
}

export function LoadingSwitch({ loading, placeholder, children }: LoadingSwitchProps) {
  const [late, setLate] = useState(false);
  useEffect(() => {
    if (!loading) return;
    const timer = setTimeout(() => setLate(true), SHOW_DELAY_MS);
    return () => {
      clearTimeout(timer);
      // Otherwise, the next load would show its placeholder at once.
      setLate(false);
    };
  }, [loading]);
  if (!loading) return children;
  return late ? placeholder : null;
}
