import { useEffect, useRef } from 'react';

/** Runs whenever the person comes back to the window. */
export function useWindowFocus(act: () => void): void {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => {
    const hear = () => latest.current();
    window.addEventListener('focus', hear);
    return () => window.removeEventListener('focus', hear);
  }, []);
}
