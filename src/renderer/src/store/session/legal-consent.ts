import { Listeners } from 'bolm-ui/listeners';
import { useEffect, useSyncExternalStore } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import { onPageEvent } from '@/lib/page-events';
import type { LegalConsentStatus } from '@/lib/records/legal';
import { contextKey } from '@/store/place/context';
import { getApi, subscribeStore, useStore } from '../state';

/** Returns the current account and context. Consent is given separately for each combination. */
const partyNow = () => {
  const api = getApi();
  return { api, context: api?.contextHeaderValue() };
};
type Party = ReturnType<typeof partyNow>;

const isPartyNow = ({ api, context }: Party): boolean => {
  const now = partyNow();
  return api === now.api && context === now.context;
};

/** The last known consent status. Its `status` is null if the service doesn't ask for consent. */
let known: { status: LegalConsentStatus | null; party: Party } | null = null;
let load: { party: Party; settled: Promise<void>; showDeferred?: boolean } | null = null;
let lastLoad = 0;
let lastError: ApiError | null = null;
const listeners = new Listeners('legal consent');

const RECHECK_MS = 300_000;

const consentRecheckDue = (last: number, now: number): boolean => now - last >= RECHECK_MS;

/** Changes a postponed request for consent so that it is shown again. */
export const normalizeConsentStatus = (deferred: LegalConsentStatus): LegalConsentStatus =>
  deferred.action === 'deferred'
    ? { ...deferred, action: 'ask', can_defer: true, deferred_until: null }
    : deferred;

export function setLegalConsent(next: LegalConsentStatus | null): void {
  known = { status: next, party: partyNow() };
  // The response to a load that began earlier would be outdated, so it is ignored.
  load = null;
  listeners.notify();
}

/** Returns null if the known status belongs to another account or organisation. */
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
 * Sends the answer to the question that the person was shown. Returns null if that question is no longer current, or if
 * the account or organisation changes during the request.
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

/**
 * Reloads the status, which stays the same if the request fails. `showDeferred` decides whether a postponed question is
 * shown again. Callers that leave it out don't change what a pending load will do.
 */
export function loadLegalConsent(showDeferred?: boolean): Promise<void> {
  const party = partyNow();
  const { api } = party;
  if (!api) return Promise.resolve();
  // A pending load is shared only by the same account and organisation.
  if (load && isPartyNow(load.party)) {
    load.showDeferred = showDeferred ?? load.showDeferred;
    return load.settled;
  }
  lastLoad = Date.now();
  const mine = { party, settled: Promise.resolve(), showDeferred };
  load = mine;
  // In one step: an open dialog would close between the postponed question and the one that is shown again.
  const set = (status: LegalConsentStatus) =>
    setLegalConsent(mine.showDeferred && status.pending ? normalizeConsentStatus(status) : status);
  mine.settled = api.getLegalConsent().then(
    (answer) => {
      if (load !== mine || !isPartyNow(party)) return;
      lastError = null;
      set(answer);
    },
    (failure) => {
      if (load !== mine) return;
      load = null;
      if (!isPartyNow(party)) return;
      lastError = toApiError(failure);
      const status = currentLegalConsent();
      if (lastError.isMissing) setLegalConsent(null);
      else if (status) set(status);
    },
  );
  return mine.settled;
}

/** Reloads the status when the context changes, and on window focus at most every five minutes. */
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
    // The service has refused a request because consent is missing.
    const stop = onPageEvent('bolm-legal-consent', () => void loadLegalConsent(true));
    window.addEventListener('focus', look);
    return () => {
      window.removeEventListener('focus', look);
      stop();
    };
  }, []);
}
