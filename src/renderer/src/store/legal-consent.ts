import { Listeners } from 'bolm-ui/listeners';
import { useEffect, useSyncExternalStore } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import { onNews } from '@/lib/live-news';
import type { LegalConsentStatus } from '@/lib/records/legal';
import { getApi } from './state';

/** What the service asks the person to agree to. Null while nothing is known, and for a service that never asks. */
let status: LegalConsentStatus | null = null;
let load: { api: unknown; settled: Promise<void> } | null = null;
let lastLoad = 0;
let lastError: ApiError | null = null;
const listeners = new Listeners('legal consent');

const RECHECK_MS = 300_000;

const consentRecheckDue = (last: number, now: number): boolean => now - last >= RECHECK_MS;

/** "Later" was chosen before; the question can be shown again. */
export const normalizeConsentStatus = (deferred: LegalConsentStatus): LegalConsentStatus =>
  deferred.action === 'deferred'
    ? { ...deferred, action: 'ask', can_defer: true, deferred_until: null }
    : deferred;

export function setLegalConsent(next: LegalConsentStatus | null): void {
  status = next;
  // A load that is still on its way asked before this was known: its answer no longer counts.
  load = null;
  listeners.tell();
}

export const currentLegalConsent = () => status;
export const legalConsentError = () => lastError;
export const useLegalConsent = () => useSyncExternalStore(listeners.subscribe, currentLegalConsent);

function startLoad(): Promise<void> {
  const api = getApi();
  if (!api) return Promise.resolve();
  // Someone else has signed in since: their answer is another.
  if (load?.api === api) return load.settled;
  lastLoad = Date.now();
  const mine = { api, settled: Promise.resolve() };
  load = mine;
  mine.settled = api.getLegalConsent().then(
    (answer) => {
      if (load !== mine) return;
      lastError = null;
      setLegalConsent(answer);
    },
    (failure) => {
      if (load !== mine) return;
      load = null;
      lastError = toApiError(failure);
      if (lastError.isMissing) setLegalConsent(null);
    },
  );
  return mine.settled;
}

/** Never fails: without an answer the status stays. `showDeferred` asks once more what the person put off. */
export async function loadLegalConsent(showDeferred = false): Promise<void> {
  await startLoad();
  if (showDeferred && status?.pending && status.action === 'deferred')
    setLegalConsent(normalizeConsentStatus(status));
}

/** Keeps the status fresh while the person works. */
export function useLegalConsentRefresh(): void {
  useEffect(() => {
    void loadLegalConsent();
    const look = () => {
      if (consentRecheckDue(lastLoad, Date.now())) void loadLegalConsent();
    };
    // The service refused a request for want of consent.
    const stop = onNews('bolm-legal-consent', () => void loadLegalConsent(true));
    window.addEventListener('focus', look);
    return () => {
      window.removeEventListener('focus', look);
      stop();
    };
  }, []);
}
