/*
 * Runs a passkey sign-in that leaves the app for the system browser and comes back with a one-time
 * code. start creates a key pair for the exchange, opens the browser, waits for the code, trades
 * it for a session and completes the login. Each await may outlast the attempt, so start checks
 * after it whether its attempt is still the current one.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { getBridge, getPlatformConfig } from '@/store/state';
import type { AuthResult } from './auth-answer';
import { AuthButton, AuthHeading, AuthIconRing } from './auth-kit';
import { exchangePasskeyCode } from './auth-service';
import { completeLogin, loginFailureText } from './complete-login';
import { type PasskeyFlow, passkeyErrorKey, startPasskeyBrowserFlow } from './passkey-flow';
import { createPkcePair } from './pkce';

/**
 * Its identity marks one sign-in. The flow is missing until the browser page has been opened.
 */
interface Attempt {
  flow?: PasskeyFlow;
}

/**
 * Signs in with a passkey in the system browser. `onError` gets an error text, or an empty one to clear the last error.
 */
export function usePasskeyLogin(onError: (text: string) => void) {
  const [waiting, setWaiting] = useState(false);
  const current = useRef<Attempt | null>(null);

  // Clearing the ref first marks the attempt as dropped, so start ends silently when the cancelled
  // flow settles.
  const drop = useCallback(() => {
    const attempt = current.current;
    current.current = null;
    attempt?.flow?.cancel();
  }, []);
  useEffect(() => drop, [drop]);

  const fail = (text?: string) => {
    current.current = null;
    setWaiting(false);
    if (text) onError(text);
  };

  async function start(email: string, challengeToken?: string): Promise<void> {
    const apiBase = getPlatformConfig()?.apiBase;
    if (!apiBase || !getBridge()) return onError(translate('login.noBridge'));
    // One attempt at a time; fail or drop must clear the ref before another can start.
    if (current.current) return;
    onError('');
    const attempt: Attempt = {};
    current.current = attempt;
    // Compares objects, since after a cancel and a new start the ref is filled again, but with
    // another attempt.
    const dropped = () => current.current !== attempt;

    const { challenge, verifier } = await createPkcePair();
    if (dropped()) return;
    attempt.flow = startPasskeyBrowserFlow(apiBase, currentLang(), {
      mode: 'login',
      challenge,
      challengeToken,
    });
    setWaiting(true);
    const answer = await attempt.flow.result;
    if (dropped()) return;
    if (answer.error !== undefined) {
      // Cancelling in the browser ends the wait without an error text.
      return fail(answer.error === 'cancelled' ? undefined : translate(passkeyErrorKey(answer.error)));
    }
    // A rejected exchange becomes a network error result, so one branch below handles all
    // refusals.
    const result: AuthResult = await exchangePasskeyCode(apiBase, answer.code, verifier).catch(() => ({
      kind: 'error',
      status: 0,
      code: 'network',
      message: '',
    }));
    if (dropped()) return;
    if (result.kind !== 'session') {
      // Any other kind of result has no code and gets the general passkey text.
      const code = result.kind === 'error' ? result.code : '';
      return fail(translate(code === 'network' ? 'error.network' : passkeyErrorKey(code)));
    }
    try {
      // On success the wait view stays, as waiting isn't reset.
      await completeLogin(result.session, email);
    } catch (failure) {
      if (!dropped()) fail(loginFailureText(failure));
    }
  }

  return {
    waiting,
    start,
    cancel: () => {
      drop();
      setWaiting(false);
    },
    reopen: () => current.current?.flow?.reopen(),
  };
}

export function PasskeyWaitView({ onCancel, onReopen }: { onCancel: () => void; onReopen: () => void }) {
  return (
    <div role="status">
      <AuthIconRing icon="key" />
      <AuthHeading
        title={translate('auth.passkeyTitle')}
        sub={
          <>
            <span>{translate('passkey.waiting')}</span> <span>{translate('passkey.waitingHint')}</span>
          </>
        }
      />
      <div className="ob-row">
        <AuthButton v="ghost" onClick={onCancel}>
          {translate('passkey.cancel')}
        </AuthButton>
        <AuthButton icon="refresh" onClick={onReopen}>
          {translate('passkey.reopen')}
        </AuthButton>
      </div>
    </div>
  );
}
