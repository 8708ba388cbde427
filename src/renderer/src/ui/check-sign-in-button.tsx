import { Button, type ButtonProps } from 'bolm-ui/button';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { errorText } from './errors';
import { useStillHere } from './use-still-here';

interface CheckSignInButtonProps extends Omit<ButtonProps, 'onClick' | 'loading'> {
  /** Resolves to whether there was anything new. */
  check: () => Promise<boolean>;
}

/** For whoever waits for a sign-in in the browser: asks at once, and says when that has brought nothing. */
export function CheckSignInButton({ check, ...look }: CheckSignInButtonProps) {
  const [busy, setBusy] = useState(false);
  const stillHere = useStillHere();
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
