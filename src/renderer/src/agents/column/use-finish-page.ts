import { useCallback, useEffect, useRef } from 'react';
import { useToast } from '@/ui/toast-provider';
import { useCol } from './column-context';

/** Says that a page's work is done, and goes back, unless the person has left already. */
export function useFinishPage(): (message: string, undo?: () => Promise<unknown>) => void {
  const { finish } = useCol();
  const toast = useToast();
  const shown = useRef(false);
  useEffect(() => {
    shown.current = true;
    return () => {
      shown.current = false;
    };
  }, []);

  return useCallback(
    (message, undo) => {
      toast.show(message, undo);
      if (shown.current) finish();
    },
    [finish, toast],
  );
}
