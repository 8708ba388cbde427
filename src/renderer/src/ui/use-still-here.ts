import { useCallback, useEffect, useRef } from 'react';

/** Tells a late answer whether its view still stands there. */
export function useStillHere(): () => boolean {
  const here = useRef(false);
  useEffect(() => {
    here.current = true;
    return () => {
      here.current = false;
    };
  }, []);
  return useCallback(() => here.current, []);
}
