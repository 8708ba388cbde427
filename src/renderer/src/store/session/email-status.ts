import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import type { EmailStatus } from '@/lib/api/account';
import { toApiError } from '@/lib/api/api-error';
import { onNews } from '@/lib/live-news';
import { getApi } from '../state';

/** What asking the service for the status came to. */
export type EmailCheck = { kind: 'status'; status: EmailStatus } | { kind: 'missing' } | { kind: 'error' };

/** What a sign-in already knows about the address, so that the session that follows need not ask. */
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
  // A refresh that is still on its way asked before this was known: its answer no longer counts.
  refresh = null;
  listeners.tell();
}

export const useEmailStatus = () => useSyncExternalStore(listeners.subscribe, currentEmailStatus);

/** Asks the service. Never fails: without an answer the value stays. */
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

/** The REST client tells of a refusal because the address is not verified. */
export const subscribeEmailVerify = (listener: () => void): (() => void) =>
  onNews('bolm-email-verify', listener);

let handOver: EmailStatusHandOver | null = null;

/** Call it before the new session goes to the application process: the next session start takes it. */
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
