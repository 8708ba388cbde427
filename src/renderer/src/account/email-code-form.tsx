/*
 * Lets the person confirm the account's e-mail address with a code, request a new code, move on to
 * another address or sign out. The boxes report their digits to `code`, and a complete code is
 * checked at once, without the button. `busy` lets only one request run at a time. A successful
 * check writes the shared e-mail status, to which the parent reacts; the countdown also belongs to
 * the parent, which gets new times through `onWait` and `onResent`.
 */
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import { type TextKey, translate } from '@/lib/texts/translate';
import { refreshEmailStatus, setEmailStatusValue } from '@/store/session/email-status';
import { getApi, getBridge } from '@/store/state';
import { useIsMounted } from '@/ui/use-is-mounted';
import { AuthForm } from './auth-form';
import { AuthHeading, AuthMessage, AuthSwitchLine, AuthWaitLine, PrimaryAuthButton } from './auth-kit';
import { CODE_LENGTH } from './code-digits';
import { CodeDigitsInput } from './code-digits-input';
import { formatCountdown } from './email-rules';
import { failureWords } from './form-state';

interface EmailCodeFormProps {
  email: string;
  /** Seconds until a new code may be sent. */
  wait: number;
  /**
   * Called with the number of seconds that the service wants the person to wait. Returns the ISO time from which a new
   * code can be sent, or null if the number is invalid.
   */
  onWait: (seconds: unknown) => string | null;
  onResent: (availableAt: string | null) => void;
  /**
   * Called when the person wants to use another address, not when the digits change.
   */
  onChange: () => void;
}

function WrongAccountLine() {
  return (
    <AuthSwitchLine
      lead={translate('email.wrongAccount')}
      label={translate('email.logout')}
      onClick={() => void getBridge()?.logout()}
    />
  );
}

/**
 * Failures that have their own text here. Other codes get the network text or the general failure
 * text in `confirm`.
 */
const CODE_ERRORS: Record<string, TextKey> = {
  invalid_code: 'email.invalid',
  expired: 'email.expired',
  too_many_attempts: 'email.tooMany',
};

/**
 * The check for an own property matters because the code comes from a response: 'toString' would
 * otherwise find the inherited function instead of giving null.
 */
const codeErrorKey = (code: string | undefined): TextKey | null =>
  (code && Object.hasOwn(CODE_ERRORS, code) && CODE_ERRORS[code]) || null;

export function EmailCodeForm({ email, wait, onWait, onResent, onChange }: EmailCodeFormProps) {
  const [code, setCode] = useState('');
  // Either request blocks the other, but only 'confirm' disables the boxes and replaces the
  // message below them.
  const [busy, setBusy] = useState<'confirm' | 'send' | null>(null);
  const [error, setError] = useState('');
  /** The React `key` of the code boxes. Changing it empties them. */
  const [round, setRound] = useState(0);
  const stillHere = useIsMounted();

  // New boxes don't report their empty state when they appear, so `code` has to be cleared too.
  // Otherwise, the button would send the old digits again.
  const empty = () => {
    setCode('');
    setRound((last) => last + 1);
  };

  // The boxes pass the complete code themselves, because `code` in this render doesn't contain the
  // last digit yet. The default serves the button.
  async function confirm(typed = code): Promise<void> {
    const api = getApi();
    if (busy || !api) return;
    if (typed.length !== CODE_LENGTH) return setError(translate('email.codeShort'));
    setBusy('confirm');
    setError('');
    // Turns both outcomes into a value: null for success, the converted error for a failure.
    const failure = await api.confirmEmail(typed).then(() => null, toApiError);
    // After a sign-out in the meantime, the response belongs to an account that is no longer signed in.
    if (!stillHere()) return;
    // An address that was confirmed in the meantime counts as a success. `busy` stays set, so the
    // form remains locked while the gate lets the person through.
    if (!failure || failure.code === 'already_verified') {
      setEmailStatusValue({ verified: true, email, resend_available_at: null });
      return;
    }
    const key = codeErrorKey(failure.code);
    const offline = failure.status === 0;
    // A known code comes first, then a missing connection (status 0), then the general text.
    setError(key ? translate(key) : offline ? translate('error.network') : failureWords(failure));
    setBusy(null);
    // The error stays visible next to the emptied boxes and goes away with the next digit.
    empty();
  }

  async function resend(): Promise<void> {
    const api = getApi();
    if (busy || wait > 0 || !api) return;
    setBusy('send');
    setError('');
    try {
      const { resend_available_at } = await api.sendEmailVerification();
      if (!stillHere()) return;
      onResent(resend_available_at);
      // Digits that were typed for the earlier code are dropped, as a new one is on its way.
      empty();
      showToast({ title: translate('email.sent', { email }) });
    } catch (thrown) {
      if (!stillHere()) return;
      const failure = toApiError(thrown);
      // No error text is needed here, since the button for a new code shows the remaining time. If
      // `retry_after` is unusable, the countdown stays as it is.
      if (failure.code === 'too_soon') onWait(failure.detail?.retry_after);
      else if (failure.code === 'already_verified') void refreshEmailStatus();
      else if (failure.status === 0) setError(translate('error.network'));
      else setError(failureWords(failure, translate('email.sendFailed')));
    }
    setBusy(null);
  }

  return (
    <AuthForm data-code onSubmit={confirm}>
      <AuthHeading
        title={translate('email.gateTitle')}
        sub={email ? translate('email.gateLead', { email }) : translate('email.gateLeadPlain')}
      />
      <div className="ob-field">
        <span className="bw-label" aria-hidden="true">
          {translate('email.code')}
        </span>
        <CodeDigitsInput
          key={round}
          invalid={Boolean(error)}
          disabled={busy === 'confirm'}
          onChange={(digits) => {
            setCode(digits);
            // Deleting the only digit leaves the boxes empty and keeps the error; entering one
            // clears it.
            if (digits) setError('');
          }}
          onDone={(digits) => void confirm(digits)}
        />
        {busy === 'confirm' && <AuthWaitLine>{translate('auth.checking')}</AuthWaitLine>}
        {busy !== 'confirm' && error && <AuthMessage tone="err">{error}</AuthMessage>}
        {busy !== 'confirm' && !error && <AuthMessage>{translate('email.codeHint')}</AuthMessage>}
      </div>
      <PrimaryAuthButton busy={busy === 'confirm'} disabled={busy === 'send'}>
        {translate('email.confirm')}
      </PrimaryAuthButton>
      <div className="ob-row">
        <button
          type="button"
          className="ob-link"
          data-quiet
          disabled={busy !== null || wait > 0}
          onClick={() => void resend()}
        >
          {wait > 0
            ? translate('email.resendWait', { wait: formatCountdown(wait) })
            : translate('email.resendCode')}
        </button>
        <button type="button" className="ob-link" data-quiet disabled={busy !== null} onClick={onChange}>
          {translate('email.other')}
        </button>
      </div>
      <p className="ob-note">
        {translate('email.spam')} {translate('email.why')}
      </p>
      <WrongAccountLine />
    </AuthForm>
  );
}
