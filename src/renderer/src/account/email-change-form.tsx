/*
 * Asks for another e-mail address for the account and sends it to the service. The input is
 * checked here first, and only an address that passes starts a request. The parent owns the
 * current address and the waiting time: it learns of a success through `onChanged` and of a longer
 * wait through `onWait`. Failures become the text under the field.
 */
import { serviceNow } from '@shared/service-clock';
import { useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import { translate } from '@/lib/texts/translate';
import { refreshEmailStatus } from '@/store/session/email-status';
import { getApi } from '@/store/state';
import { useIsMounted } from '@/ui/use-is-mounted';
import { AuthTextField } from './auth-fields';
import { AuthForm } from './auth-form';
import { AuthHeading, PrimaryAuthButton } from './auth-kit';
import { formatCountdown, isEmailAddress, normalizeEmail, secondsUntil } from './email-rules';
import { failureWords } from './form-state';

interface EmailChangeFormProps {
  email: string;
  /**
   * Seconds until another code may be sent; an address is submitted only at 0.
   */
  wait: number;
  onWait: (seconds: unknown) => string | null;
  onBack: () => void;
  onChanged: (email: string, availableAt: string | null) => void;
}

const tooSoon = (seconds: number) => translate('email.tooSoon', { wait: formatCountdown(seconds) });

export function EmailChangeForm({ email, wait, onWait, onBack, onChanged }: EmailChangeFormProps) {
  const [typed, setTyped] = useState('');
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');
  const stillHere = useIsMounted();

  // Returns the text for the field. An empty text means that no error is shown.
  function explain(failure: ApiError): string {
    if (failure.code === 'already_verified') {
      // Nothing is left to change here, so the status is loaded again and the gate reacts once it
      // says that the address is verified.
      void refreshEmailStatus();
      return '';
    }
    // `onWait` also restarts the parent's countdown. The seconds are computed from the time it
    // returns, because `wait` still has the value from before the request. If `retry_after` is
    // unusable, the general texts below apply.
    const time = failure.code === 'too_soon' ? onWait(failure.detail?.retry_after) : null;
    if (time) return tooSoon(secondsUntil(time, serviceNow()));
    if (failure.status === 0) return translate('error.network');
    return failureWords(failure, translate('email.changeFailed'));
  }

  async function submit(): Promise<void> {
    const api = getApi();
    if (busy || !api) return;
    const address = normalizeEmail(typed);
    if (!isEmailAddress(address)) return setError(translate('login.invalidEmail'));
    if (address === normalizeEmail(email)) return setError(translate('email.changeSame'));
    if (wait > 0) return setError(tooSoon(wait));
    setBusy(true);
    setError('');
    try {
      const answer = await api.changeEmail(address);
      // If the form was closed during the request, the parent must not be switched to another view
      // by a late answer.
      if (stillHere()) onChanged(answer.email || address, answer.resend_available_at);
    } catch (failure) {
      if (stillHere()) setError(explain(toApiError(failure)));
    }
    setBusy(false);
  }

  return (
    <AuthForm onSubmit={submit}>
      <AuthHeading
        back={{ label: translate('email.changeBack'), onClick: onBack, disabled: busy }}
        title={translate('email.changeTitle')}
        sub={translate('email.changeLead')}
      />
      <AuthTextField
        id="email-new"
        label={translate('email.newAddress')}
        error={error}
        name="email"
        type="email"
        autoComplete="email"
        autoFocus
        placeholder={translate('auth.emailPlaceholder')}
        value={typed}
        onChange={(text) => {
          setTyped(text);
          setError('');
        }}
      />
      <PrimaryAuthButton busy={busy}>{translate('email.changeSubmit')}</PrimaryAuthButton>
    </AuthForm>
  );
}
