import { useCallback, useEffect, useRef } from 'react';
import { useToast } from '@/ui/toast-provider';
import { useCol } from './column-context';

/**
 * What a page does once its work is done: it shows the agent as it is now, says what happened and goes back, unless
 * the person has left already.
 */
export function useFinishPage(): (message: string, undo?: () => Promise<unknown>) => Promise<void> {
  const { reload, setDirty, back } = useCol();
  const toast = useToast();
  const shown = useRef(false);
  useEffect(() => {
    shown.current = true;
    return () => {
      shown.current = false;
    };
  }, []);

  return useCallback(
    async (message, undo) => {
      if (shown.current) setDirty(false);
      await reload();
      toast.show(message, undo);
      if (shown.current) back();
    },
    [reload, setDirty, back, toast],
  );
}
