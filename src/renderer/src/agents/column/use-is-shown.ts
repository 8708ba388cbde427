import { useCallback, useEffect, useRef } from 'react';

/** Tells a late answer whether its page still stands there. */
export function useIsShown(): () => boolean {
  const shown = useRef(false);
  useEffect(() => {
    shown.current = true;
    return () => {
      shown.current = false;
    };
  }, []);
  return useCallback(() => shown.current, []);
}
