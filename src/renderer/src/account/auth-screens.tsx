import type { CritterState } from 'bolm-ui/critter/poses';
import { useCallback, useEffect, useState } from 'react';
import { isFieldInUse } from '@/lib/writing';
import { AuthWindow } from './auth-window';
import { ForgotPasswordForm } from './forgot-password-form';
import { type AuthView, LoginForm, type PendingChallenge } from './login-form';
import { usePendingInvite } from './pending-invite';
import { SignupForm } from './signup-form';
import { TwoFactorForm } from './two-factor-form';
import './texts';

/** The views to sign in, sign up or reset the password. They share the typed e-mail address. */
export function AuthScreens() {
  const [view, setView] = useState<AuthView>('login');
  const [email, setEmail] = useState('');
  const [challenge, setChallenge] = useState<PendingChallenge | null>(null);
  const [mood, setMood] = useState<CritterState | null>(null);
  const invite = usePendingInvite();
  const invitedEmail = invite?.info?.email;
  const hasAccount = invite?.info?.user_exists;

  useEffect(() => {
    const field = document.activeElement;
    // Don't change the view while the person is typing a password: the rest would end up in a field that shows it.
    if (!invitedEmail || (field?.id === 'login-pw' && isFieldInUse(field))) return;
    setEmail(invitedEmail);
    setView((current) => (current === 'forgot' ? current : hasAccount === false ? 'signup' : 'login'));
    // The address is filled in now, so the person types the password next. In the address field, it would be visible.
    if (field?.id === 'login-email') document.getElementById('login-pw')?.focus();
  }, [invitedEmail, hasAccount]);

  const go = useCallback((next: AuthView) => {
    setMood(null);
    setView(next);
  }, []);

  const address = { email, setEmail, go };
  return (
    <AuthWindow mood={mood}>
      {view === 'login' && (
        <LoginForm
          {...address}
          invite={invite}
          setMood={setMood}
          onTwoFactor={(next) => {
            setChallenge(next);
            go('twofactor');
          }}
        />
      )}
      {view === 'twofactor' && challenge && (
        <TwoFactorForm
          challenge={challenge}
          setMood={setMood}
          onBack={() => {
            setChallenge(null);
            go('login');
          }}
        />
      )}
      {view === 'signup' && <SignupForm {...address} invite={invite} />}
      {view === 'forgot' && <ForgotPasswordForm {...address} setMood={setMood} />}
    </AuthWindow>
  );
}
