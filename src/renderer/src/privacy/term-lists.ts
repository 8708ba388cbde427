import { Listeners } from 'bolm-ui/listeners';
import { excludedTermSet } from 'bolm-ui/privacy/excluded-terms';
import { pseudonymKeyCache } from 'bolm-ui/privacy/key-cache';
import { toApiError } from '@/lib/api/api-error';
import { getApi } from '@/store/state';

/** Increases whenever terms or settings change what is replaced, so that views know when to load their data again. */
let version = 0;
const listeners = new Listeners('pseudonym terms');

export const pseudoTermsVersion = () => version;
export const onPseudoTermsChanged = listeners.subscribe;

/**
 * Reports that terms or settings have changed what is replaced. The given terms are replaced from now on, so they are
 * no longer excluded.
 */
export function forgetPseudoTerms(orgId: string, terms: readonly string[] = []): void {
  for (const term of terms) excludedTermSet.remove(orgId, term);
  version += 1;
  listeners.notify();
}

/**
 * After a lost response, makes all views check again which values are replaced. The change may have been saved, and no
 * mark may promise a replacement that doesn't happen.
 */
export function recheckMarksAfterFailure(orgId: string, failure: unknown): void {
  if (!toApiError(failure).refused) forgetPseudoTerms(orgId);
}

/**
 * Loads the list of pseudonyms. If that fails, the older list stays, and the error is returned instead of thrown
 * because most callers ignore it.
 */
export const ensurePseudonymKeys = (orgId: string, force = false, minAgeMs?: number): Promise<unknown> =>
  pseudonymKeyCache
    .ensure(orgId, async () => (await getApi()?.listPseudoKeys(orgId)) ?? [], { force, minAgeMs })
    .catch((failure: unknown) => failure);

export const syncPseudoExceptions = (orgId: string): Promise<void> =>
  excludedTermSet.sync(orgId, async () =>
    ((await getApi()?.listPseudoExceptions(orgId)) ?? []).map(({ term }) => term),
  );
