import { useCallback } from 'react';
import { useToast } from '@/ui/toast-provider';
import { useIsMounted } from '@/ui/use-is-mounted';
import { useCol } from './column-context';

/** Returns a function to call after a save or deletion. It shows a message, and leaves the page if it is still open. */
export function useFinishPage(): (message: string, undo?: () => Promise<unknown>) => void {
  const { finish } = useCol();
  const toast = useToast();
  const stillHere = useIsMounted();

  return useCallback(
    (message, undo) => {
      toast.show(message, undo);
      if (stillHere()) finish();
    },
    [finish, toast, stillHere],
  );
}
