import { showToast } from 'bolm-ui/toast';
import { useCallback, useState } from 'react';
import { useStillHere } from './use-still-here';

/**
 * Why a dialog's last request failed. Once it has closed there is no place for that: a toast named `title` tells it.
 * `tellIfClosed` is for what the open dialog shows in a way of its own.
 */
export function useDialogError(
  title: string | undefined,
): [text: string, tell: (text: string) => void, tellIfClosed: (text: string) => void] {
  const [text, setText] = useState('');
  const isOpen = useStillHere();
  const tellIfClosed = useCallback(
    (next: string) => {
      if (!isOpen() && title && next) showToast({ title, description: next, tone: 'error' });
    },
    [title, isOpen],
  );
  const tell = useCallback(
    (next: string) => {
      if (isOpen()) setText(next);
      else tellIfClosed(next);
    },
    [tellIfClosed, isOpen],
  );
  return [text, tell, tellIfClosed];
}
