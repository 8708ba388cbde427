import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * Returns `onClose` for a dialog that can be closed during its request. After that it does nothing, because a late
 * response could otherwise close the next dialog.
 */
export function useWhileMounted(onClose: () => void): () => void {
  const open = useRef<(() => void) | null>(null);
  useLayoutEffect(() => {
    open.current = onClose;
    return () => {
      open.current = null;
    };
  }, [onClose]);
  return useCallback(() => open.current?.(), []);
}
