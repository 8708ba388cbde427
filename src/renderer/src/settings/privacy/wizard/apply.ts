import { toApiError } from '@/lib/api/api-error';
import type { PrivacySettings } from '@/lib/api/privacy-settings';
import type { CustomTerm } from '@/lib/records/pseudonyms';
import { getApi } from '@/store/state';
import type { PrivacySetupPlan } from './plan';

interface AppliedSetup {
  /** Null if the settings must be reloaded. */
  settings: PrivacySettings | null;
  terms: CustomTerm[];
  /** The error that stopped the setup. Later steps were not tried. */
  failure?: unknown;
}

/** Saves the planned setup: first the settings, then the terms. */
export async function applyPrivacySetup(
  orgId: string,
  { patches, terms }: Pick<PrivacySetupPlan, 'patches' | 'terms'>,
  legacy: boolean,
): Promise<AppliedSetup> {
  const api = getApi()!;
  const applied: AppliedSetup = { settings: null, terms: [] };
  try {
    for (const patch of patches) {
      applied.settings = await api.updatePrivacySettings(orgId, patch, legacy);
    }
    for (const term of terms) {
      const created = await api.createPrivacyEntity(orgId, term, 'custom').catch(nullIfThere);
      if (created) applied.terms.push(created);
    }
  } catch (failure) {
    return { ...applied, settings: null, failure };
  }
  return applied;
}

/** Returns null if the term already exists, for example because an earlier response got lost. Throws other errors. */
function nullIfThere(failure: unknown): null {
  if (toApiError(failure).status === 409) return null;
  throw failure;
}
