import { Button, type ButtonProps } from 'bolm-ui/button';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { errorText } from './errors';
import { useIsMounted } from './use-is-mounted';

interface CheckSignInButtonProps extends Omit<ButtonProps, 'onClick' | 'loading'> {
  /** Resolves to whether the check found anything new. */
  check: () => Promise<boolean>;
}

/** Checks whether the person has completed a sign-in in the browser. Shows a toast if they haven't. */
export function CheckSignInButton({ check, ...look }: CheckSignInButtonProps) {
  const [busy, setBusy] = useState(false);
  const stillHere = useIsMounted();
  const press = async () => {
    setBusy(true);
    try {
      const isNews = await check();
      if (!isNews && stillHere()) showToast({ tone: 'info', title: translate('signIn.notYet') });
    } catch (failure) {
      if (stillHere()) showToast({ tone: 'error', title: errorText(failure) });
    }
    setBusy(false);
  };
  return <Button {...look} loading={busy} onClick={() => void press()} />;
}
