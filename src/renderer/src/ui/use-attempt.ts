import { useRef, useState } from 'react';
import { errorText } from './errors';
import { useDialogError } from './use-dialog-error';

/**
 * One request of a dialog at a time; a failure becomes its text, and the person may try again. With a `title` they hear
 * of it also once the dialog has closed.
 */
export function useAttempt(describe: (failure: unknown) => string = errorText, title?: string) {
  const [busy, setBusy] = useState(false);
  const [error, setError] = useDialogError(title);
  // Two clicks can come before the first is drawn.
  const running = useRef(false);

  const attempt = async (work: () => Promise<void>): Promise<void> => {
    if (running.current) return;
    running.current = true;
    setBusy(true);
    setError('');
    try {
      await work();
    } catch (failure) {
      setError(describe(failure));
    }
    running.current = false;
    setBusy(false);
  };
  return { busy, error, setError, attempt };
}
