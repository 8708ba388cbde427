/*
 * Shows the sign-in form and takes a person from email and password to a session, a second factor
 * or an error. submit checks the input locally, asks the service and then either completes the
 * login or hands a challenge to the parent through onTwoFactor. Failures from the password and the
 * passkey path end in one error state, whose place decides where the text appears. While a passkey
 * sign-in waits for the browser, a wait view replaces the form.
 */
import type { CritterState } from 'bolm-ui/critter/poses';
import { useEffect, useState } from 'react';
import { type TextKey, translate } from '@/lib/texts/translate';
import { getBridge, getPlatformConfig } from '@/store/state';
import { useIsMounted } from '@/ui/use-is-mounted';
import type { AuthFailure, SecondFactor } from './auth-answer';
import { AuthTextField, PasswordField } from './auth-fields';
import { AuthForm } from './auth-form';
import {
  AuthButton,
  AuthHeading,
  AuthMessage,
  AuthOrSeparator,
  AuthSwitchLine,
  PrimaryAuthButton,
} from './auth-kit';
import { AuthError, loginWithPassword } from './auth-service';
import { completeLogin, loginFailureText } from './complete-login';
import { useFormError } from './form-state';
import { InviteCard, openInvitation } from './invite-card';
import { PasskeyWaitView, usePasskeyLogin } from './passkey-login';
import type { PendingInvite } from './pending-invite';

export type AuthView = 'login' | 'twofactor' | 'signup' | 'forgot';

/** A sign-in with a correct password that still needs a second factor. */
export interface PendingChallenge {
  token: string;
  methods: SecondFactor[];
  email: string;
}

/**
 * The first two places show their text at a field. The other three show it below the submit
 * button, each with its own look, and "network" adds a button to try again.
 */
type ErrorPlace = 'email' | 'password' | 'form' | 'network' | 'rate';

const MIN_PASSWORD = 6;

/**
 * The service's own message is used only for codes that have no text here, and only if it isn't
 * empty.
 */
function placeFailure({ code, message }: AuthFailure): { at: ErrorPlace; text: string } {
  if (code === 'network') return { at: 'network', text: translate('auth.offline') };
  if (code === 'invalid_credentials') return { at: 'password', text: translate('login.wrongCredentials') };
  if (code === 'rate_limited') return { at: 'rate', text: translate('login.rateLimited') };
  return { at: 'form', text: message || translate('login.failed') };
}

interface LoginFormProps {
  /**
   * The parent holds the email, unlike the password, which is lost when this form unmounts. If it
   * is already filled in, the focus starts in the password field.
   */
  email: string;
  setEmail: (email: string) => void;
  go: (view: AuthView) => void;
  onTwoFactor: (challenge: PendingChallenge) => void;
  invite: PendingInvite | null;
  setMood: (mood: CritterState | null) => void;
}

export function LoginForm({ email, setEmail, go, onTwoFactor, invite, setMood }: LoginFormProps) {
  const [password, setPassword] = useState('');
  const [busy, setBusy] = useState(false);
  const { error, setError, textAt, edited } = useFormError<ErrorPlace>();
  const stillHere = useIsMounted();
  // The hook reports an empty text to clear the last error, which becomes null here, so no empty
  // message is shown.
  const passkey = usePasskeyLogin((text) => setError(text ? { at: 'form', text } : null));
  // Only an open invitation changes the heading and the submit label. The card and the dense
  // layout depend on the invite itself, whatever its status.
  const invitation = openInvitation(invite);

  useEffect(() => setMood(passkey.waiting ? 'waiting' : null), [passkey.waiting, setMood]);

  async function submit(): Promise<void> {
    // Stops a second submit while the first one is still waiting for its answer.
    if (busy) return;
    setError(null);
    const refuse = (at: ErrorPlace, key: TextKey) => setError({ at, text: translate(key) });
    // These checks run from the cheapest on and stop at the first failure, before the form becomes
    // busy, so a refusal has nothing to reset.
    if (!email.includes('@')) return refuse('email', 'login.invalidEmail');
    if (password.length < MIN_PASSWORD) return refuse('password', 'login.shortPassword');
    const apiBase = getPlatformConfig()?.apiBase;
    if (!apiBase || !getBridge()) return refuse('form', 'login.noBridge');
    setBusy(true);
    try {
      const result = await loginWithPassword(apiBase, email, password);
      // The person may have left the form during the request. Its answer is then dropped, so it
      // neither signs them in nor opens the second factor.
      if (!stillHere()) return;
      if (result.kind === 'session') {
        // Stay busy, as the new session replaces this view.
        await completeLogin(result.session, email);
        return;
      }
      setBusy(false);
      if (result.kind === 'error') setError(placeFailure(result));
      else {
        const { challengeToken: token, methods } = result;
        // The request above got the email as typed; the challenge carries it trimmed and in lower
        // case.
        onTwoFactor({ token, methods, email: email.trim().toLowerCase() });
      }
    } catch (failure) {
      // Also reached if completeLogin throws after a correct password. The form is still busy
      // then, so it must be released here for another try.
      setError(
        failure instanceof AuthError
          ? placeFailure(failure)
          : { at: 'form', text: loginFailureText(failure) },
      );
      setBusy(false);
    }
  }

  // Must stay below the hooks, which have to run in every render. The component stays mounted, so
  // the typed password is still there after a cancel.
  if (passkey.waiting) return <PasskeyWaitView onCancel={passkey.cancel} onReopen={passkey.reopen} />;
  return (
    <AuthForm data-dense={invite ? true : undefined} onSubmit={submit}>
      <InviteCard invite={invite} />
      <AuthHeading
        title={
          invitation
            ? translate('auth.inviteTitle', { org: invitation.org_name })
            : translate('auth.loginTitle')
        }
        sub={translate(invitation ? 'auth.inviteLoginLead' : 'auth.loginLead')}
      />
      <AuthTextField
        id="login-email"
        label={translate('login.email')}
        error={textAt('email')}
        name="email"
        type="email"
        autoComplete="username"
        autoFocus={!email}
        placeholder={translate('auth.emailPlaceholder')}
        value={email}
        onChange={(text) => {
          setEmail(text);
          edited('email');
        }}
      />
      <PasswordField
        id="login-pw"
        label={translate('login.password')}
        error={textAt('password')}
        auto="current-password"
        autoFocus={Boolean(email)}
        value={password}
        onChange={(text) => {
          setPassword(text);
          edited('password');
        }}
        top={
          <button type="button" className="ob-link" data-quiet onClick={() => go('forgot')}>
            {translate('login.forgot')}
          </button>
        }
      />
      <div className="ob-submit">
        <PrimaryAuthButton busy={busy}>
          {translate(invitation ? 'auth.inviteSignin' : 'login.submit')}
        </PrimaryAuthButton>
        {error?.at === 'network' && (
          <AuthMessage tone="err" icon="wifiOff">
            {error.text}{' '}
            <button type="submit" className="ob-link">
              {translate('auth.retry')}
            </button>
          </AuthMessage>
        )}
        {error?.at === 'rate' && <AuthMessage icon="clock">{error.text}</AuthMessage>}
        {error?.at === 'form' && <AuthMessage tone="err">{error.text}</AuthMessage>}
      </div>
      <AuthOrSeparator />
      <AuthButton wide icon="key" disabled={busy} onClick={() => void passkey.start(email)}>
        {translate('login.passkey')}
      </AuthButton>
      <AuthSwitchLine
        lead={translate('login.noAccount')}
        label={translate('login.signupLink')}
        onClick={() => go('signup')}
      />
    </AuthForm>
  );
}
