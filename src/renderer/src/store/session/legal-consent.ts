import { Listeners } from 'bolm-ui/listeners';
import { useEffect, useSyncExternalStore } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import { onNews } from '@/lib/live-news';
import type { LegalConsentStatus } from '@/lib/records/legal';
import { contextKey } from '@/store/place/context';
import { getApi, subscribeStore, useStore } from '../state';

/** Agreement counts for the account and the organisation in whose name the next request goes out. */
const partyNow = () => {
  const api = getApi();
  return { api, context: api?.contextHeaderValue() };
};
type Party = ReturnType<typeof partyNow>;

const isPartyNow = ({ api, context }: Party): boolean => {
  const now = partyNow();
  return api === now.api && context === now.context;
};

/** What the service asks the person to agree to. Null while nothing is known, and for a service that never asks. */
let known: { status: LegalConsentStatus | null; party: Party } | null = null;
let load: { party: Party; settled: Promise<void> } | null = null;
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
  known = { status: next, party: partyNow() };
  // A load that is still on its way asked before this was known: its answer no longer counts.
  load = null;
  listeners.tell();
}

/** Never what another account or organisation was asked. */
export const currentLegalConsent = () => (known && isPartyNow(known.party) ? known.status : null);
export const legalConsentError = () => lastError;

function subscribe(listener: () => void): () => void {
  const endings = [listeners.subscribe(listener), subscribeStore(listener)];
  return () => {
    for (const end of endings) end();
  };
}

export const useLegalConsent = () => useSyncExternalStore(subscribe, currentLegalConsent);

/**
 * Answers the question that the person was shown, if it still is theirs. Null when it no longer was, or when the answer
 * belongs to somebody else by now.
 */
export async function answerLegalConsent(
  shown: LegalConsentStatus,
  answer: (api: ApiClient) => Promise<LegalConsentStatus>,
): Promise<LegalConsentStatus | null> {
  const party = partyNow();
  if (!party.api || currentLegalConsent() !== shown) return null;
  const next = await answer(party.api);
  if (!isPartyNow(party)) return null;
  setLegalConsent(next);
  return next;
}

function startLoad(): Promise<void> {
  const party = partyNow();
  const { api } = party;
  if (!api) return Promise.resolve();
  // Someone else has signed in since, or works elsewhere: their answer is another.
  if (load && isPartyNow(load.party)) return load.settled;
  lastLoad = Date.now();
  const mine = { party, settled: Promise.resolve() };
  load = mine;
  mine.settled = api.getLegalConsent().then(
    (answer) => {
      if (load !== mine || !isPartyNow(party)) return;
      lastError = null;
      setLegalConsent(answer);
    },
    (failure) => {
      if (load !== mine) return;
      load = null;
      if (!isPartyNow(party)) return;
      lastError = toApiError(failure);
      if (lastError.isMissing) setLegalConsent(null);
    },
  );
  return mine.settled;
}

/** Never fails: without an answer the status stays. `showDeferred` asks once more what the person put off. */
export async function loadLegalConsent(showDeferred = false): Promise<void> {
  await startLoad();
  const status = currentLegalConsent();
  if (showDeferred && status?.pending && status.action === 'deferred')
    setLegalConsent(normalizeConsentStatus(status));
}

/** Keeps the status fresh while the person works. */
export function useLegalConsentRefresh(): void {
  const place = useStore(({ loading, switchingTo, contextOrgId }) =>
    loading || switchingTo !== null ? null : contextKey(contextOrgId),
  );
  useEffect(() => {
    if (place !== null) void loadLegalConsent();
  }, [place]);
  useEffect(() => {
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
