import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { errorText } from '@/ui/errors';
import { useToast } from '@/ui/toast-provider';
import { useStillHere } from '@/ui/use-still-here';
import { useUnread } from './use-unread';

/** A page's saving and removing: one at a time, and what went wrong with the last. Who has left the page hears of it. */
export function usePageWork() {
  const [busy, setBusy] = useState(false);
  const [failure, setFailure] = useState<unknown>(null);
  const isUnread = useUnread(failure);
  const stillHere = useStillHere();
  const toast = useToast();
  const run = async (work: () => Promise<void>): Promise<void> => {
    if (busy || isUnread()) return;
    setBusy(true);
    setFailure(null);
    try {
      await work();
    } catch (error) {
      if (stillHere()) setFailure(error);
      else toast.show(`${translate('profile.saveFailed')}: ${errorText(error)}`, undefined, 'err');
    }
    setBusy(false);
  };
  return { busy, failure, run, forgive: () => setFailure(null) };
}
