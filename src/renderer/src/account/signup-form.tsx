/*
 * Collects a name, an address, a password and two consents, registers the account and hands the
 * new session over. `submit` checks the entries from top to bottom and stops at the first problem,
 * so a request is sent only when the local checks pass. A failed request goes through
 * `signupErrorToField`, which decides where its text appears. `useFormError` holds a single error
 * with its place, and the render reads it back per place with `textAt`. The address belongs to the
 * parent, while the other entries are local state.
 */
import { BOLM_SITE } from '@shared/agent-picture';
import { Checkbox } from 'bolm-ui/checkbox';
import { isStatusPhrase } from 'bolm-ui/errors';
import { useState } from 'react';
import { currentLang, type TextKey, translate } from '@/lib/texts/translate';
import { legalPageUrl } from '@/lib/web-links';
import { getBridge, getPlatformConfig } from '@/store/state';
import { useIsMounted } from '@/ui/use-is-mounted';
import { AuthTextField, PasswordField } from './auth-fields';
import { AuthForm } from './auth-form';
import { AuthHeading, AuthMessage, AuthSwitchLine, externalLinkHandler, PrimaryAuthButton } from './auth-kit';
import { handOverSession } from './complete-login';
import { isEmailAddress, normalizeEmail } from './email-rules';
import { useFormError } from './form-state';
import { InviteCard, openInvitation } from './invite-card';
import type { AuthView } from './login-form';
import type { PendingInvite } from './pending-invite';
import { registerAccount, SignupError } from './signup-service';

/** `details`: the service refused the entries without saying which field is wrong. */
type ErrorPlace = 'name' | 'email' | 'password' | 'terms' | 'adult' | 'details' | 'form';

const MIN_PASSWORD = 8;

/**
 * Turns whatever was thrown during the sign-up into a text and the place where it is shown. A
 * failure that isn't a `SignupError` has no kind and ends in the default case with the general
 * text.
 */
function signupErrorToField(failure: unknown): { at: ErrorPlace; text: string } {
  const kind = failure instanceof SignupError ? failure.kind : null;
  switch (kind) {
    case 'exists':
      return { at: 'email', text: translate('signup.exists') };
    case 'closed':
      // `BOLM_SITE` has to be an absolute URL, as `new URL` throws otherwise. The sentence shows
      // only its host.
      return { at: 'form', text: translate('signup.closed', { site: new URL(BOLM_SITE).host }) };
    case 'invalid':
      return { at: 'details', text: translate('signup.invalid') };
    case 'legal':
      return { at: 'form', text: translate('signup.legal') };
    case 'network':
      return { at: 'form', text: translate('auth.offline') };
    default: {
      // The service's own explanation is preferred here, unless it is empty or `isStatusPhrase`
      // recognises it. For example, a refusal with status 400 and the detail "Name not allowed"
      // shows that sentence, and one without a readable body shows `signup.failed`.
      const own = failure instanceof SignupError ? failure.message : '';
      return { at: 'form', text: own && !isStatusPhrase(own) ? own : translate('signup.failed') };
    }
  }
}

/** Renders a sentence with a link. It consists of `signup.termsBefore`, `signup.termsLink` and `signup.termsAfter`. */
function LinkedText({ name, document }: { name: 'terms' | 'privacy'; document: string }) {
  const url = legalPageUrl(document, currentLang());
  return (
    <>
      {translate(`signup.${name}Before`)}
      <a className="ob-link" href={url} onClick={externalLinkHandler(url)}>
        {translate(`signup.${name}Link`)}
      </a>
      {translate(`signup.${name}After`)}
    </>
  );
}

interface SignupFormProps {
  email: string;
  setEmail: (email: string) => void;
  go: (view: AuthView) => void;
  invite: PendingInvite | null;
}

export function SignupForm({ email, setEmail, go, invite }: SignupFormProps) {
  const [name, setName] = useState('');
  const [password, setPassword] = useState('');
  const [terms, setTerms] = useState(false);
  const [adult, setAdult] = useState(false);
  const [busy, setBusy] = useState(false);
  const { setError, textAt, edited } = useFormError<ErrorPlace>();
  const stillHere = useIsMounted();
  const invitation = openInvitation(invite);
  // The address is read-only only while it matches the invited one, compared in normalized form.
  // If the parent passes a different address, the field stays editable although the invitation
  // card is shown. Without an open invitation, nothing is locked.
  const locked = invitation !== null && normalizeEmail(email) === normalizeEmail(invitation.email);

  async function submit(): Promise<void> {
    // A second submit during a running request would try to register the same address again.
    if (busy) return;
    setError(null);
    const refuse = (at: ErrorPlace, key: TextKey) => setError({ at, text: translate(key) });
    // Measured without outer spaces, as `registerAccount` trims the name before sending it. " A "
    // therefore counts as one character and is refused.
    if (name.trim().length < 2) return refuse('name', 'signup.nameShort');
    // Deliberately loose: an @ is enough to send the request, and the service has the last word.
    // The stricter `isEmailAddress` only helps to find the wrong field after a refusal, see
    // `emailError`.
    if (!email.includes('@')) return refuse('email', 'login.invalidEmail');
    // The password is sent exactly as typed, so spaces count towards the length.
    if (password.length < MIN_PASSWORD) return refuse('password', 'signup.passwordShort');
    if (!terms) return refuse('terms', 'signup.termsRequired');
    if (!adult) return refuse('adult', 'signup.ageRequired');
    const apiBase = getPlatformConfig()?.apiBase;
    if (!apiBase || !getBridge()) return refuse('form', 'login.noBridge');
    // Set only after the last check, so that a refused entry leaves the button usable.
    setBusy(true);
    try {
      const request = { name, email, password, locale: currentLang(), ageConfirmed: adult };
      const account = await registerAccount(apiBase, request);
      // If the form was closed while the request ran, the account exists but its session isn't
      // handed over, so a late answer doesn't sign the person in.
      if (!stillHere()) return;
      // Stay busy, as the new session replaces this view.
      await handOverSession(account, { verified: account.emailVerified, email: normalizeEmail(email) });
    } catch (failure) {
      // Failures of `handOverSession` arrive here too, when the account has already been created.
      // `busy` is reset only on this path.
      setError(signupErrorToField(failure));
      setBusy(false);
    }
  }

  // Builds the change handler of a field: `edit('name', setName)` returns a function that stores
  // the new value and then tells `useFormError` which place was edited. The place must be the one
  // that `submit` uses for that field, or the error and the edit wouldn't belong together.
  const edit =
    <Value,>(at: ErrorPlace, set: (value: Value) => void) =>
    (value: Value) => {
      set(value);
      edited(at);
    };
  const emailError =
    textAt('email') ??
    (textAt('details') && !isEmailAddress(email) ? translate('login.invalidEmail') : undefined);
  // Both consents share one message line below the checkboxes. As only one error is held at a
  // time, the two never compete for it.
  const consentError = textAt('terms') ?? textAt('adult');
  // The `details` text appears below the button, even when `emailError` marks the address as well.
  const formError = textAt('form') ?? textAt('details');

  return (
    <AuthForm data-dense onSubmit={submit}>
      <InviteCard invite={invite} />
      <AuthHeading
        title={
          invitation ? translate('auth.inviteTitle', { org: invitation.org_name }) : translate('signup.title')
        }
        sub={translate(invitation ? 'auth.inviteLead' : 'auth.signupLead')}
      />
      <AuthTextField
        id="signup-name"
        label={translate('signup.name')}
        error={textAt('name')}
        name="name"
        autoComplete="name"
        autoFocus
        placeholder={translate('auth.namePlaceholder')}
        value={name}
        onChange={edit('name', setName)}
      />
      <AuthTextField
        id="signup-email"
        label={translate('signup.email')}
        error={emailError}
        msg={locked && <AuthMessage icon="lock">{translate('auth.inviteLocked')}</AuthMessage>}
        name="email"
        type="email"
        autoComplete="email"
        placeholder={translate('auth.emailPlaceholder')}
        readOnly={locked}
        data-locked={locked || undefined}
        value={email}
        onChange={edit('email', setEmail)}
      />
      <PasswordField
        id="signup-pw"
        label={translate('signup.password')}
        error={textAt('password')}
        auto="new-password"
        strength
        placeholder={translate('signup.passwordHint')}
        value={password}
        onChange={edit('password', setPassword)}
      />
      <div className="ob-legal">
        <Checkbox
          checked={terms}
          onChange={edit('terms', setTerms)}
          className={textAt('terms') && 'ob-check-err'}
        >
          <LinkedText name="terms" document="terms" />
        </Checkbox>
        <Checkbox
          checked={adult}
          onChange={edit('adult', setAdult)}
          className={textAt('adult') && 'ob-check-err'}
        >
          {translate('signup.age')}
        </Checkbox>
        {consentError && <AuthMessage tone="err">{consentError}</AuthMessage>}
      </div>
      <div className="ob-submit">
        <PrimaryAuthButton busy={busy}>
          {translate(invitation ? 'auth.inviteSubmit' : 'signup.submit')}
        </PrimaryAuthButton>
        {formError && <AuthMessage tone="err">{formError}</AuthMessage>}
      </div>
      <p className="ob-note">
        <LinkedText name="privacy" document="privacy" />
      </p>
      <AuthSwitchLine
        lead={translate('signup.haveAccount')}
        label={translate(invitation ? 'auth.inviteSignin' : 'signup.signinLink')}
        onClick={() => go('login')}
      />
    </AuthForm>
  );
}
