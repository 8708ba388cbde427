import { useRef, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import { errorText } from './errors';
import { useDialogError } from './use-dialog-error';

/**
 * Runs a dialog's requests, one at a time, and provides the text of the last error. With a `title`, an error also
 * appears if the dialog has already closed, as a toast.
 */
export function useAttempt(describe: (failure: unknown) => string = errorText, title?: string) {
  const [busy, setBusy] = useState(false);
  const [error, setError] = useDialogError(title);
  // A second click can come before the first one has been rendered.
  const running = useRef(false);

  const attempt = async (work: () => Promise<void>): Promise<void> => {
    if (running.current) return;
    running.current = true;
    setBusy(true);
    setError('');
    try {
      await work();
    } catch (failure) {
      setError(describe(failure), toApiError(failure).request);
    }
    running.current = false;
    setBusy(false);
  };
  return { busy, error, setError, attempt };
}
