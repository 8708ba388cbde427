/*
 * Requests a password reset for an e-mail address and then shows where it was sent. `sentTo`
 * decides between the two views, and both use `request`, the second one to send again after a
 * countdown. The address belongs to the parent, while the countdown, the error and the running
 * request are tracked here.
 */
import type { CritterState } from 'bolm-ui/critter/poses';
import { useEffect, useState } from 'react';
import { type TextKey, translate } from '@/lib/texts/translate';
import { getPlatformConfig } from '@/store/state';
import { useIsMounted } from '@/ui/use-is-mounted';
import { AuthTextField } from './auth-fields';
import { AuthForm } from './auth-form';
import { AuthBackButton, AuthHeading, AuthIconRing, AuthMessage, PrimaryAuthButton } from './auth-kit';
import { formatMinutesSeconds } from './email-rules';
import { useFormError } from './form-state';
import type { AuthView } from './login-form';
import { requestPasswordReset, SignupError } from './signup-service';

/**
 * Set by this form, not by the service. The countdown starts at 0:45 after each successful
 * request.
 */
const RESEND_WAIT_SECONDS = 45;

interface ForgotPasswordFormProps {
  email: string;
  setEmail: (email: string) => void;
  go: (view: AuthView) => void;
  setMood: (mood: CritterState | null) => void;
}

export function ForgotPasswordForm({ email, setEmail, go, setMood }: ForgotPasswordFormProps) {
  // The trimmed address of the last successful request; empty until there is one. A failed
  // repetition doesn't change it, so the second view stays.
  const [sentTo, setSentTo] = useState('');
  const [wait, setWait] = useState(0);
  const [busy, setBusy] = useState(false);
  // An error belongs either to the address field or to the form as a whole.
  const { error, setError, textAt, edited } = useFormError<'email' | 'form'>();
  const stillHere = useIsMounted();

  useEffect(() => setMood(sentTo ? 'success' : null), [sentTo, setMood]);

  // Each timer takes off one second, and the changed value starts the next timer until 0 is
  // reached. The cleanup stops a pending timer when the form closes or the wait is set anew.
  useEffect(() => {
    if (wait <= 0) return;
    const timer = setTimeout(() => setWait(wait - 1), 1000);
    return () => clearTimeout(timer);
  }, [wait]);

  async function request(): Promise<void> {
    if (busy) return;
    setError(null);
    const refuse = (at: 'email' | 'form', key: TextKey) => setError({ at, text: translate(key) });
    // Only a rough check that avoids a pointless request. An address that the service finds
    // invalid gets the same text below.
    if (!email.includes('@')) return refuse('email', 'login.invalidEmail');
    const apiBase = getPlatformConfig()?.apiBase;
    if (!apiBase) return refuse('form', 'login.noBridge');
    setBusy(true);
    try {
      await requestPasswordReset(apiBase, email);
      // Once the form is closed, its state and the mascots' mood must not change because of a late
      // answer.
      if (!stillHere()) return;
      setSentTo(email.trim());
      setWait(RESEND_WAIT_SECONDS);
    } catch (failure) {
      // Failures of another type have no kind and end in the general text. Only an invalid address
      // is reported at the field.
      const kind = failure instanceof SignupError ? failure.kind : null;
      if (kind === 'invalid') refuse('email', 'login.invalidEmail');
      else refuse('form', kind === 'network' ? 'auth.offline' : 'forgot.failed');
    }
    setBusy(false);
  }

  // Used by both views, and in the second one by the large button as well as the one at the top.
  const back = { label: translate('forgot.back'), onClick: () => go('login') };

  // Both kinds of error appear in the same place here, as this view has no field. The button for
  // sending again comes back at 0 and remains next to an error, so the person can retry at once.
  if (sentTo) {
    return (
      <div role="status" key="sent">
        <AuthBackButton {...back} />
        <AuthIconRing icon="mail" still />
        <AuthHeading
          title={translate('forgot.sentTitle')}
          sub={translate('forgot.sent', { email: sentTo })}
        />
        <div className="ob-submit">
          <PrimaryAuthButton type="button" onClick={back.onClick}>
            {back.label}
          </PrimaryAuthButton>
          {error && <AuthMessage tone="err">{error.text}</AuthMessage>}
          {wait > 0 && !error && (
            <AuthMessage>{translate('auth.sentAgainWait', { wait: formatMinutesSeconds(wait) })}</AuthMessage>
          )}
          {wait === 0 && (
            <AuthMessage>
              {!error && `${translate('auth.sentAgainLead')} `}
              <button type="button" className="ob-link" disabled={busy} onClick={() => void request()}>
                {translate('auth.sentAgain')}
              </button>
            </AuthMessage>
          )}
        </div>
      </div>
    );
  }
  // In this view, an address error appears at the field and a form error under the button.
  return (
    <AuthForm key="ask" onSubmit={request}>
      <AuthHeading back={back} title={translate('forgot.title')} sub={translate('forgot.subtitle')} />
      <AuthTextField
        id="forgot-email"
        label={translate('login.email')}
        error={textAt('email')}
        name="email"
        type="email"
        autoComplete="username"
        autoFocus
        placeholder={translate('auth.emailPlaceholder')}
        value={email}
        onChange={(text) => {
          setEmail(text);
          edited('email');
        }}
      />
      <div className="ob-submit">
        <PrimaryAuthButton busy={busy}>{translate('forgot.submit')}</PrimaryAuthButton>
        {error?.at === 'form' && <AuthMessage tone="err">{error.text}</AuthMessage>}
      </div>
    </AuthForm>
  );
}
