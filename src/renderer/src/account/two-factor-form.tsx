/*
 * Asks for the second factor of a sign-in and completes the login with it. The six code boxes and
 * the recovery field are two views of the same `code` and `error`, and both end in `submit`, which
 * checks the format, verifies the code with the challenge's token and passes the session on. A
 * passkey is the alternative: while it is waiting, its own view replaces the form, and its errors
 * come back through the same `setError`.
 */
import type { CritterState } from 'bolm-ui/critter/poses';
import { useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge, getPlatformConfig } from '@/store/state';
import { useIsMounted } from '@/ui/use-is-mounted';
import type { AuthResult } from './auth-answer';
import { AuthTextField } from './auth-fields';
import { AuthForm } from './auth-form';
import {
  AuthButton,
  AuthHeading,
  AuthMessage,
  AuthOrSeparator,
  AuthSwitchLine,
  AuthWaitLine,
  PrimaryAuthButton,
} from './auth-kit';
import { verifyTwoFactor } from './auth-service';
import { CodeDigitsInput } from './code-digits-input';
import { completeLogin, loginFailureText } from './complete-login';
import type { PendingChallenge } from './login-form';
import { PasskeyWaitView, usePasskeyLogin } from './passkey-login';
import { classifyTwoFactorCode } from './two-factor-code';

/**
 * Gives an empty text for results that aren't errors. `submit` relies on that and puts the general
 * text in its place if the login didn't succeed.
 */
function twoFactorErrorText(result: AuthResult): string {
  if (result.kind !== 'error') return '';
  const { code, attemptsLeft, message } = result;
  switch (code) {
    case 'invalid_code':
      // Zero remaining attempts and an unknown number both lead to the general text, so "0
      // attempts left" is never shown.
      return attemptsLeft ? translate('tfa.attemptsLeft', { n: attemptsLeft }) : translate('tfa.invalid');
    case 'challenge_expired':
      return translate('tfa.expired');
    case 'two_factor_locked':
      return translate('auth.tfaLocked');
    case 'network':
      return translate('error.network');
    default:
      return message || translate('login.failed');
  }
}

interface TwoFactorFormProps {
  challenge: PendingChallenge;
  onBack: () => void;
  setMood: (mood: CritterState | null) => void;
}

export function TwoFactorForm({ challenge, onBack, setMood }: TwoFactorFormProps) {
  const [code, setCode] = useState('');
  const [recovery, setRecovery] = useState(false);
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');
  const [locked, setLocked] = useState(false);
  /** The React `key` of the code boxes. Changing it empties them. */
  const [round, setRound] = useState(0);
  const stillHere = useIsMounted();
  const passkey = usePasskeyLogin(setError);

  useEffect(() => setMood(passkey.waiting ? 'waiting' : null), [passkey.waiting, setMood]);

  // The code boxes receive no value from here, so clearing `code` alone would leave the old digits
  // on the screen. The new key makes React mount fresh boxes.
  const empty = () => {
    setCode('');
    setRound((last) => last + 1);
  };

  // The boxes pass their digits directly, as `code` still has the value of the last render when
  // `onDone` runs. A submit through the form uses the state.
  async function submit(typed = code): Promise<void> {
    if (busy || locked) return;
    setError('');
    // A code that is neither six digits nor a full recovery code is refused here, without a
    // request.
    if (!classifyTwoFactorCode(typed)) return setError(translate('tfa.format'));
    const apiBase = getPlatformConfig()?.apiBase;
    if (!apiBase || !getBridge()) return setError(translate('login.noBridge'));
    setBusy(true);
    // A rejected request is turned into an ordinary error result, so that the code below handles
    // one type. Its `network` code also decides that the typed digits are kept.
    const result: AuthResult = await verifyTwoFactor(apiBase, challenge.token, typed).catch(() => ({
      kind: 'error',
      status: 0,
      code: 'network',
      message: '',
    }));
    if (!stillHere()) return;
    let problem = twoFactorErrorText(result);
    if (result.kind === 'session') {
      try {
        // Stay busy, as the new session replaces this view.
        return await completeLogin(result.session, challenge.email);
      } catch (failure) {
        // The code was accepted here, but the login couldn't be completed. `reason` stays empty in
        // this case, so the code boxes are emptied while a recovery code remains.
        problem = loginFailureText(failure);
      }
    }
    setError(problem || translate('login.failed'));
    setBusy(false);
    const reason = result.kind === 'error' ? result.code : '';
    // Nothing in this component unlocks it again, so code entry stays off until the form is
    // mounted anew. The passkey button depends only on `busy` and remains usable.
    if (reason === 'two_factor_locked') setLocked(true);
    // The six digits are cleared after each failure except `network`, where the same code can be
    // sent again. A recovery code is long, so it stays for correction and goes only when the
    // challenge has expired. For example, `invalid_code` empties the boxes but leaves the recovery
    // field as typed.
    if (recovery ? reason === 'challenge_expired' : reason !== 'network') empty();
  }

  if (passkey.waiting) return <PasskeyWaitView onCancel={passkey.cancel} onReopen={passkey.reopen} />;
  return (
    <AuthForm data-code onSubmit={submit}>
      <AuthHeading
        back={{ label: translate('tfa.back'), onClick: onBack }}
        title={translate('tfa.title')}
        sub={translate(recovery ? 'tfa.recoverySubtitle' : 'tfa.subtitle')}
      />
      {recovery ? (
        <AuthTextField
          id="tfa-recovery"
          label={translate('tfa.recoveryCode')}
          error={error}
          name="one-time-code"
          autoComplete="one-time-code"
          autoFocus
          maxLength={24}
          placeholder="xxxx-xxxx-xxxx-xxxx"
          data-mono
          disabled={locked}
          value={code}
          onChange={(text) => {
            setCode(text);
            setError('');
          }}
        />
      ) : (
        <div className="ob-field">
          <CodeDigitsInput
            key={round}
            invalid={Boolean(error)}
            disabled={busy || locked}
            onChange={(digits) => {
              setCode(digits);
              // An empty value doesn't clear the error, so a report from emptied boxes can't
              // remove the message that belongs to the failed code.
              if (digits) setError('');
            }}
            onDone={(digits) => void submit(digits)}
          />
          {busy && <AuthWaitLine>{translate('auth.checking')}</AuthWaitLine>}
          {error && !busy && (
            <AuthMessage tone="err" icon={locked ? 'lock' : undefined}>
              {error}
            </AuthMessage>
          )}
        </div>
      )}
      <PrimaryAuthButton busy={busy && recovery} disabled={locked || (busy && !recovery)}>
        {translate('tfa.submit')}
      </PrimaryAuthButton>
      {challenge.methods.includes('passkey') && (
        <>
          <AuthOrSeparator />
          <AuthButton
            wide
            icon="key"
            disabled={busy}
            onClick={() => {
              // After a failed or cancelled passkey sign-in, the form returns with empty boxes, so clear their code too.
              if (!recovery) empty();
              void passkey.start(challenge.email, challenge.token);
            }}
          >
            {translate('tfa.usePasskey')}
          </AuthButton>
        </>
      )}
      <AuthSwitchLine
        lead={recovery ? undefined : translate('tfa.noApp')}
        label={translate(recovery ? 'tfa.useTotp' : 'tfa.useRecovery')}
        disabled={busy}
        onClick={() => {
          setRecovery(!recovery);
          setError('');
          // The two views share `code`, so a half-typed code of one kind would otherwise turn up
          // in the other.
          empty();
        }}
      />
    </AuthForm>
  );
}
