import { useEffect, useState } from 'react';
import { useStore } from '@/store/state';

/** Closes a dialog when the person switches to another organisation, because its changes would apply to that one. */
export function useCloseOnContextSwitch(close: () => void): void {
  const current = useStore((state) => state.contextOrgId);
  const [initial] = useState(current);
  useEffect(() => {
    if (current !== initial) close();
  }, [current, initial, close]);
}
