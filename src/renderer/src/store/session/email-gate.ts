import { ApiError } from '@/lib/api/api-error';
import { enterUnverified } from '@/store/live/connection';
import { counters, getApi, getState } from '../state';
import {
  currentEmailStatus,
  type EmailCheck,
  emailRecheckDue,
  needsEmailGate,
  refreshEmailStatus,
  setEmailStatusValue,
  takeEmailStatusHandOver,
} from './email-status';
import { endRefusedSession } from './session-end';

/** Requests the e-mail status. Returns null if the session ended during the request. */
async function askEmailStatus(): Promise<EmailCheck | 'signed-out' | null> {
  const generation = counters.loadGeneration;
  const isStale = () => generation !== counters.loadGeneration;
  try {
    const status = await getApi()!.getEmailStatus();
    if (isStale()) return null;
    setEmailStatusValue(status);
    return { kind: 'status', status };
  } catch (error) {
    if (isStale()) return null;
    if (error instanceof ApiError && error.isAuth) return 'signed-out';
    if (!(error instanceof ApiError && error.isMissing)) return { kind: 'error' };
    setEmailStatusValue(null);
    return { kind: 'missing' };
  }
}

/** Blocks the session if the address isn't verified. Returns true if it is blocked or has ended. */
export async function checkEmailGate(): Promise<boolean> {
  const handedOver = takeEmailStatusHandOver();
  setEmailStatusValue(null);
  if (typeof handedOver?.verified === 'boolean') {
    const { verified, email } = handedOver;
    setEmailStatusValue({ verified, email, resend_available_at: null });
    if (verified) return false;
    enterUnverified();
    void refreshEmailStatus();
    return true;
  }
  const check = await askEmailStatus();
  if (!check) return true;
  if (check === 'signed-out') {
    endRefusedSession();
    return true;
  }
  const gated = needsEmailGate(null, check);
  if (gated) enterUnverified();
  return gated;
}

/** Blocks the session until the address is verified. Called when the service has reported that it isn't. */
export async function recheckEmailVerified(): Promise<void> {
  const waiting = () => ['unverified', 'nosession'].includes(getState().phase);
  if (waiting() || !getApi()) return;
  if (currentEmailStatus()?.verified) {
    await refreshEmailStatus();
    if (waiting() || currentEmailStatus()?.verified !== false) return;
  }
  enterUnverified();
  void refreshEmailStatus();
}

let lastRecheck = 0;

export async function recheckEmailOnSocketLoss(): Promise<void> {
  const now = Date.now();
  if (getState().phase !== 'ready' || !emailRecheckDue(lastRecheck, now)) return;
  lastRecheck = now;
  const check = await askEmailStatus();
  // The service has ended the session and closed its connection, so waiting for a reconnect would be useless.
  if (check === 'signed-out') endRefusedSession();
  else if (check?.kind === 'status' && !check.status.verified) await recheckEmailVerified();
}
