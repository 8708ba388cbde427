import { showToast } from 'bolm-ui/toast';
import { useCallback, useState } from 'react';
import { useIsMounted } from './use-is-mounted';

/**
 * Holds the error text of a dialog's last request. If the dialog has already closed, `tell` shows the text in a toast
 * with this `title`. `tellIfClosed` only shows this toast, for dialogs that show errors in their own way.
 */
export function useDialogError(
  title: string | undefined,
): [text: string, tell: (text: string) => void, tellIfClosed: (text: string) => void] {
  const [text, setText] = useState('');
  const isOpen = useIsMounted();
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
