import { showToast } from 'bolm-ui/toast';
import { useCallback, useEffect, useRef, useState } from 'react';

/** Why a dialog's last request failed. Once it has closed there is no place for that: a toast named `title` tells it. */
export function useDialogError(title: string): [text: string, tell: (text: string) => void] {
  const [text, setText] = useState('');
  const open = useRef(false);
  useEffect(() => {
    open.current = true;
    return () => {
      open.current = false;
    };
  }, []);
  const tell = useCallback(
    (next: string) => {
      if (open.current) setText(next);
      else if (next) showToast({ title, description: next, tone: 'error' });
    },
    [title],
  );
  return [text, tell];
}
