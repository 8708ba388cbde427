import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * `onClose` for a dialog that can be closed while its request runs: an answer that comes later closes nothing, least
 * of all the dialog that stands there by then.
 */
export function useOwnClose(onClose: () => void): () => void {
  const open = useRef<(() => void) | null>(null);
  useLayoutEffect(() => {
    open.current = onClose;
    return () => {
      open.current = null;
    };
  }, [onClose]);
  return useCallback(() => open.current?.(), []);
}
