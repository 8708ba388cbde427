/*
 * Shows a settings row that requests a password reset for the email address in the profile. One
 * state value drives both the text and the control beside it: a button at first, while busy and
 * after a failure, so that the person can try again, and a check mark once the request has
 * succeeded.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getPlatformConfig, useStore } from '@/store/state';
import { SettingsCard, SettingsField, SettingsGroupHead } from '@/ui/settings-rows';
import { requestPasswordReset } from '../signup-service';

export function PasswordResetRow() {
  // Without a profile the address is empty, which disables the button below.
  const email = useStore((state) => state.profile?.user.email) ?? '';
  const [state, setState] = useState<'idle' | 'busy' | 'sent' | 'failed'>('idle');
  const send = async () => {
    const apiBase = getPlatformConfig()?.apiBase;
    // Returns before 'busy' is set, so the button doesn't stay loading when there is nowhere to
    // send the request.
    if (!apiBase) return;
    setState('busy');
    try {
      await requestPasswordReset(apiBase, email);
      setState('sent');
    } catch {
      setState('failed');
    }
  };
  // 'idle' and 'busy' share one hint, so the text doesn't change at the click.
  const sub = {
    idle: translate('s1.sec.passwordHint', { email }),
    busy: translate('s1.sec.passwordHint', { email }),
    sent: <span role="status">{translate('s1.sec.passwordSent', { email })}</span>,
    failed: (
      <span className="security-error" role="alert">
        {translate('s1.sec.passwordFailed')}
      </span>
    ),
  }[state];
  return (
    <>
      <SettingsGroupHead>{translate('s1.sec.password')}</SettingsGroupHead>
      <SettingsCard>
        <SettingsField title={translate('s1.sec.password')} sub={sub}>
          {state === 'sent' ? (
            <Icon name="check" size={16} />
          ) : (
            <Button
              size="sm"
              variant="ghost"
              loading={state === 'busy'}
              disabled={!email}
              onClick={() => void send()}
            >
              {translate('s1.sec.passwordReset')}
            </Button>
          )}
        </SettingsField>
      </SettingsCard>
    </>
  );
}
