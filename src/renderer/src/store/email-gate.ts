import { ApiError } from '@/lib/api/api-error';
import { enterUnverified } from './connection';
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
import { getApi, getState } from './state';

async function askEmailStatus(): Promise<EmailCheck | 'signed-out'> {
  try {
    const status = await getApi()!.getEmailStatus();
    setEmailStatusValue(status);
    return { kind: 'status', status };
  } catch (error) {
    if (error instanceof ApiError && error.isAuth) return 'signed-out';
    if (!(error instanceof ApiError && error.isMissing)) return { kind: 'error' };
    setEmailStatusValue(null);
    return { kind: 'missing' };
  }
}

/** True when the session stays behind the e-mail gate. */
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
  if (check === 'signed-out') {
    endRefusedSession();
    return true;
  }
  const gated = needsEmailGate(null, check);
  if (gated) enterUnverified();
  return gated;
}

/** The service refused a request because the address is not verified, or said so after a lost connection. */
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
  const api = getApi();
  const check = await askEmailStatus();
  // Signed in anew meanwhile: the answer was meant for the session before.
  if (getApi() !== api) return;
  // The service closes the connections of a session that it has ended: waiting would not bring them back.
  if (check === 'signed-out') endRefusedSession();
  else if (check.kind === 'status' && !check.status.verified) await recheckEmailVerified();
}
