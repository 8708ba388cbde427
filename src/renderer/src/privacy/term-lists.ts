import { Listeners } from 'bolm-ui/listeners';
import { excludedTermSet } from 'bolm-ui/privacy/excluded-terms';
import { pseudonymKeyCache } from 'bolm-ui/privacy/key-cache';
import { toApiError } from '@/lib/api/api-error';
import { getApi } from '@/store/state';

/** Counts every change of a list of terms: whoever shows what is replaced has to look again. */
let version = 0;
const listeners = new Listeners('pseudonym terms');

export const pseudoTermsVersion = () => version;
export const onPseudoTermsChanged = listeners.subscribe;

/** Terms that are replaced from now on are no longer excluded. */
export function forgetPseudoTerms(orgId: string, terms: readonly string[] = []): void {
  for (const term of terms) excludedTermSet.remove(orgId, term);
  version += 1;
  listeners.tell();
}

/** Without an answer a change may hold all the same: nobody may believe that a value is replaced when it isn't. */
export function lookAfterLostAnswer(orgId: string, failure: unknown): void {
  if (!toApiError(failure).refused) forgetPseudoTerms(orgId);
}

/** A failure leaves the older list, and is the answer: most don't wait for these marks. */
export const ensurePseudonymKeys = (orgId: string, force = false, minAgeMs?: number): Promise<unknown> =>
  pseudonymKeyCache
    .ensure(orgId, async () => (await getApi()?.listPseudoKeys(orgId)) ?? [], { force, minAgeMs })
    .catch((failure: unknown) => failure);

export const syncPseudoExceptions = (orgId: string): Promise<void> =>
  excludedTermSet.sync(orgId, async () =>
    ((await getApi()?.listPseudoExceptions(orgId)) ?? []).map(({ term }) => term),
  );
