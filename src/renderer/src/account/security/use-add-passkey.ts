/*
 * Registers a passkey in steps: the service issues a ticket, the browser flow uses it, and the
 * code that comes back is exchanged, with the PKCE verifier, for the stored passkey. A ref holds
 * the attempt under way and decides whether it still counts: cancelling clears it, and the code
 * compares against it after waiting. The returned state just tells the dialog what to show.
 */
import { showToast } from 'bolm-ui/toast';
import { useCallback, useEffect, useRef, useState } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import {
  AuthError,
  completePasskeyRegistration,
  deletePasskey,
  passkeyRegisterTicket,
} from '../auth-service';
import { type PasskeyFlow, passkeyErrorKey, startPasskeyBrowserFlow } from '../passkey-flow';
import { createPkcePair } from '../pkce';
import { authAccess } from './access';

const failureText = (failure: unknown) =>
  translate(failure instanceof AuthError ? passkeyErrorKey(failure.code) : 'security.err.other');

interface Attempt {
  flow?: PasskeyFlow;
}

/**
 * Adds a passkey through the system browser. Closing the dialog cancels the attempt. `onChange` is called whenever the
 * service's list of passkeys may have changed, even after a failure.
 */
export function useAddPasskey(onAdded: (name: string) => void, onChange: () => void) {
  const [state, setState] = useState<'idle' | 'starting' | 'waiting' | 'storing'>('idle');
  const [error, setError] = useState('');
  const current = useRef<Attempt | null>(null);

  const cancel = useCallback(() => {
    const attempt = current.current;
    // Cleared before the flow is cancelled, so that whatever its result then yields already counts
    // as dropped.
    current.current = null;
    attempt?.flow?.cancel();
    setState('idle');
  }, []);
  // This relies on cancel keeping its identity. If it were a new function in each render, the
  // effect's cleanup would cancel the attempt at every state change.
  useEffect(() => cancel, [cancel]);

  async function register(attempt: Attempt, name: string): Promise<void> {
    // start checks the access just before this call with no await in between, hence the assertion.
    const { apiBase, token } = authAccess()!;
    const dropped = () => current.current !== attempt;
    const { challenge, verifier } = await createPkcePair();
    const { ticket } = await passkeyRegisterTicket(apiBase, token, challenge);
    // If the person cancelled while the ticket was on its way, no browser is opened.
    if (dropped()) return;
    attempt.flow = startPasskeyBrowserFlow(apiBase, currentLang(), { mode: 'register', ticket });
    setState('waiting');
    const answer = await attempt.flow.result;
    if (dropped()) return;
    if (answer.error !== undefined) {
      if (answer.error !== 'cancelled') setError(translate(passkeyErrorKey(answer.error)));
      return;
    }
    setState('storing');
    const registration = { code: answer.code, codeVerifier: verifier, name };
    try {
      const { passkey } = await completePasskeyRegistration(apiBase, token, registration, currentLang());
      if (!dropped()) return onAdded(passkey.name);
      // The person has cancelled, but the service has already stored the passkey, so delete it.
      await deletePasskey(apiBase, token, passkey.id).catch(() =>
        showToast({ tone: 'info', title: translate('security.passkeyAdded', { name: passkey.name }) }),
      );
    } finally {
      // The deletion above has been awaited by now, so a reloaded list no longer includes a
      // passkey that it removed.
      onChange();
    }
  }

  const start = async (name: string) => {
    if (current.current || !authAccess()) return;
    const attempt: Attempt = {};
    current.current = attempt;
    setError('');
    setState('starting');
    try {
      await register(attempt, name);
    } catch (failure) {
      if (current.current === attempt) setError(failureText(failure));
    }
    // After a cancel, the ref is null or belongs to a newer attempt, whose state this older one
    // must not reset.
    if (current.current !== attempt) return;
    current.current = null;
    setState('idle');
  };

  return { state, error, start, cancel, reopen: () => current.current?.flow?.reopen() };
}
