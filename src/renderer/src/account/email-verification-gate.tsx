/*
 * Shows the code form or the address form until the shared e-mail status says that the address is
 * verified, then resumes the session. The status is loaded if none is known, and again when the
 * window gets the focus. The address and the end of the wait are kept here, above both forms, so
 * the countdown continues when the view changes.
 */
import { serviceNow } from '@shared/service-clock';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { useTickingNow } from '@/runs/clock';
import {
  currentEmailStatus,
  refreshEmailStatus,
  setEmailStatusValue,
  useEmailStatus,
} from '@/store/session/email-status';
import { resumeAfterVerification } from '@/store/session/session';
import { useStore } from '@/store/state';
import { AuthWindow } from './auth-window';
import { EmailChangeForm } from './email-change-form';
import { EmailCodeForm } from './email-code-form';
import { retryAfterToIso, secondsUntil } from './email-rules';
import './email-texts';

/** Returns the seconds until a new code may be sent. They are correct even after the computer has slept. */
function useResendWait(known: string | null) {
  const [resendAt, waitUntil] = useState(known);
  // A new time in the status replaces the one kept here. While `known` stays the same, a time set
  // through `waitUntil` remains.
  useEffect(() => waitUntil(known), [known]);
  const wait = secondsUntil(resendAt, serviceNow());
  useTickingNow(wait > 0);
  return [wait, waitUntil] as const;
}

/** Replaces the workspace until the account's e-mail address is confirmed. */
export function EmailVerificationGate() {
  const status = useEmailStatus();
  const profileEmail = useStore((state) => state.profile?.user.email);
  // The profile fills in while the status has no address. If both are missing, the code form uses
  // a lead text without one.
  const email = status?.email || profileEmail || '';
  const [view, setView] = useState<'code' | 'change'>('code');
  const [wait, waitUntil] = useResendWait(status?.resend_available_at ?? null);
  // Makes the message and the resumption happen once per mount, even if the status changes away
  // from verified and back.
  const greeted = useRef(false);

  useEffect(() => {
    if (!currentEmailStatus()) void refreshEmailStatus();
    // The person may have confirmed the address elsewhere.
    const refresh = () => void refreshEmailStatus();
    window.addEventListener('focus', refresh);
    return () => window.removeEventListener('focus', refresh);
  }, []);

  const verified = status?.verified === true;
  useEffect(() => {
    if (!verified || greeted.current) return;
    greeted.current = true;
    showToast({ title: translate('email.done') });
    void resumeAfterVerification();
  }, [verified]);

  const onWait = (seconds: unknown): string | null => {
    // An invalid number leaves the running countdown alone, and the null tells the form to use
    // another text.
    const time = retryAfterToIso(seconds, serviceNow());
    if (time) waitUntil(time);
    return time;
  };

  return (
    <AuthWindow>
      {view === 'code' ? (
        <EmailCodeForm
          key="code"
          email={email}
          wait={wait}
          onWait={onWait}
          onResent={waitUntil}
          onChange={() => setView('change')}
        />
      ) : (
        <EmailChangeForm
          key="change"
          email={email}
          wait={wait}
          onWait={onWait}
          onBack={() => setView('code')}
          onChanged={(address, time) => {
            setEmailStatusValue({ verified: false, email: address, resend_available_at: time });
            // Set directly as well, because the effect in `useResendWait` doesn't run if this time
            // equals the one in the previous status.
            waitUntil(time);
            setView('code');
            showToast({ title: translate('email.sent', { email: address }) });
          }}
        />
      )}
    </AuthWindow>
  );
}
