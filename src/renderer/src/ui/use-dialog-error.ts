import { showToast } from 'bolm-ui/toast';
import { useCallback, useEffect, useRef, useState } from 'react';

/**
 * Why a dialog's last request failed. Once it has closed there is no place for that: a toast named `title` tells it.
 * `tellIfClosed` is for what the open dialog shows in a way of its own.
 */
export function useDialogError(
  title: string,
): [text: string, tell: (text: string) => void, tellIfClosed: (text: string) => void] {
  const [text, setText] = useState('');
  const open = useRef(false);
  useEffect(() => {
    open.current = true;
    return () => {
      open.current = false;
    };
  }, []);
  const tellIfClosed = useCallback(
    (next: string) => {
      if (!open.current && next) showToast({ title, description: next, tone: 'error' });
    },
    [title],
  );
  const tell = useCallback(
    (next: string) => {
      if (open.current) setText(next);
      else tellIfClosed(next);
    },
    [tellIfClosed],
  );
  return [text, tell, tellIfClosed];
}
