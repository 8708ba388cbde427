import { useCallback, useEffect, useRef } from 'react';

/** Returns a function that tells whether the component is still mounted, for use after a wait. */
export function useIsMounted(): () => boolean {
  const here = useRef(false);
  useEffect(() => {
    here.current = true;
    return () => {
      here.current = false;
    };
  }, []);
  return useCallback(() => here.current, []);
}
