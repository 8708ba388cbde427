import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import type { EmailStatus } from '@/lib/api/account';
import { toApiError } from '@/lib/api/api-error';
import { onPageEvent } from '@/lib/page-events';
import { getApi } from '../state';

/** The result of a request for the e-mail status. */
export type EmailCheck = { kind: 'status'; status: EmailStatus } | { kind: 'missing' } | { kind: 'error' };

/** The state of the e-mail address as the sign-in knows it, so that the next session needn't request it. */
export interface EmailStatusHandOver {
  verified: boolean | null;
  email: string;
}

const EMAIL_RECHECK_MS = 60_000;

let value: EmailStatus | null = null;
let refresh: Promise<void> | null = null;
const listeners = new Listeners('e-mail status');

export const currentEmailStatus = () => value;

export function setEmailStatusValue(status: EmailStatus | null): void {
  value = status;
  // The response to a refresh that began earlier would be outdated, so it is ignored.
  refresh = null;
  listeners.notify();
}

export const useEmailStatus = () => useSyncExternalStore(listeners.subscribe, currentEmailStatus);

/** Reloads the status. Never throws: if the request fails, the value stays the same. */
export function refreshEmailStatus(): Promise<void> {
  if (refresh) return refresh;
  const api = getApi();
  if (!api) return Promise.resolve();
  const write = (status: EmailStatus | null) => {
    if (refresh === mine) setEmailStatusValue(status);
  };
  const mine: Promise<void> = api
    .getEmailStatus()
    .then(write, (failure) => {
      if (toApiError(failure).isMissing) write(null);
    })
    .finally(() => {
      if (refresh === mine) refresh = null;
    });
  refresh = mine;
  return mine;
}

/** Calls the listener when the service has refused a request because the address isn't verified. */
export const subscribeEmailVerify = (listener: () => void): (() => void) =>
  onPageEvent('bolm-email-verify', listener);

let handOver: EmailStatusHandOver | null = null;

/** Must be called before the application process gets the new session, because the session's start reads this value. */
export function handOverEmailStatus(status: EmailStatusHandOver): void {
  handOver = status;
}

export function takeEmailStatusHandOver(): EmailStatusHandOver | null {
  const taken = handOver;
  handOver = null;
  return taken;
}

export function needsEmailGate(profileFlag: boolean | null | undefined, check: EmailCheck): boolean {
  return check.kind === 'status' ? !check.status.verified : profileFlag === false;
}

export const emailRecheckDue = (last: number, now: number) => now - last >= EMAIL_RECHECK_MS;
