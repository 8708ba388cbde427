import { useEffect, useRef } from 'react';

/** Calls `act` whenever the window gets the focus. */
export function useWindowFocus(act: () => void): void {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => {
    const onFocus = () => latest.current();
    window.addEventListener('focus', onFocus);
    return () => window.removeEventListener('focus', onFocus);
  }, []);
}
