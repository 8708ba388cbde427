import { useState } from 'react';
import { useToast } from '@/ui/toast-provider';
import { useIsMounted } from '@/ui/use-is-mounted';
import { useJustAppeared } from './use-just-appeared';

/** Runs a page's saves and deletions, one at a time. Returns the last failure, or shows it if the page is closed. */
export function usePageWork() {
  const [busy, setBusy] = useState(false);
  const [failure, setFailure] = useState<unknown>(null);
  const hasJustAppeared = useJustAppeared(failure);
  const stillHere = useIsMounted();
  const toast = useToast();
  const run = async (work: () => Promise<void>): Promise<void> => {
    if (busy || hasJustAppeared()) return;
    setBusy(true);
    setFailure(null);
    try {
      await work();
    } catch (error) {
      if (stillHere()) setFailure(error);
      else toast.showFailure('profile.saveFailed', error);
    }
    setBusy(false);
  };
  return { busy, failure, run, forgive: () => setFailure(null) };
}
