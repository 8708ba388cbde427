import { useCallback } from 'react';
import { useToast } from '@/ui/toast-provider';
import { useCol } from './column-context';
import { useIsShown } from './use-is-shown';

/** Says that a page's work is done, and goes back, unless the person has left already. */
export function useFinishPage(): (message: string, undo?: () => Promise<unknown>) => void {
  const { finish } = useCol();
  const toast = useToast();
  const isShown = useIsShown();

  return useCallback(
    (message, undo) => {
      toast.show(message, undo);
      if (isShown()) finish();
    },
    [finish, toast, isShown],
  );
}
