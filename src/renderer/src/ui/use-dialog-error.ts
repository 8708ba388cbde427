import { showToast } from 'bolm-ui/toast';
import { useCallback, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import { errorText } from './errors';
import { useIsMounted } from './use-is-mounted';

/** Takes a failed request or a text. `failed` identifies what failed, so that `withdrawError` can remove the toast. */
type Tell = (failure: unknown, failed?: string) => void;

const textOf = (failure: unknown) => (typeof failure === 'string' ? failure : errorText(failure));

/**
 * Holds the error text of a dialog's last request. If the dialog has already closed, `tell` shows the text in a toast
 * with this `title`. `tellIfClosed` only shows this toast, for dialogs that show errors in their own way.
 */
export function useDialogError(title: string | undefined): [text: string, tell: Tell, tellIfClosed: Tell] {
  const [text, setText] = useState('');
  const isOpen = useIsMounted();
  const tellIfClosed = useCallback<Tell>(
    (next, failed = toApiError(next).request) => {
      if (!isOpen() && title && next) showToast({ title, description: textOf(next), tone: 'error', failed });
    },
    [title, isOpen],
  );
  const tell = useCallback<Tell>(
    (next, failed) => {
      if (isOpen()) setText(textOf(next));
      else tellIfClosed(next, failed);
    },
    [tellIfClosed, isOpen],
  );
  return [text, tell, tellIfClosed];
}
