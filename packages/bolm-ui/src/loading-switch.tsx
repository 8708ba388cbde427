import { type ReactNode, useEffect, useState } from 'react';

/** Short loads show nothing at all: a placeholder that flashes by is worse than none. */
const SHOW_DELAY_MS = 180;

interface LoadingSwitchProps {
  loading: boolean;
  placeholder: ReactNode;
  children: ReactNode;
  delay?: number;
}

export function LoadingSwitch({ loading, placeholder, children, delay = SHOW_DELAY_MS }: LoadingSwitchProps) {
  const [late, setLate] = useState(delay === 0);
  useEffect(() => {
    if (!loading || delay === 0) return;
    const timer = setTimeout(() => setLate(true), delay);
    return () => {
      clearTimeout(timer);
      setLate(false);
    };
  }, [loading, delay]);
  if (!loading) return children;
  return late ? placeholder : null;
}
