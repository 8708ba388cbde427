import { useEffect, useState } from 'react';
import { useStore } from '@/store/state';

/** For dialogs above the work: in another organisation than the one they began in, they would change that one. */
export function useCloseElsewhere(close: () => void): void {
  const here = useStore((state) => state.contextOrgId);
  const [begun] = useState(here);
  useEffect(() => {
    if (here !== begun) close();
  }, [here, begun, close]);
}
