/*
 * Builds the calls that manage an organisation's privacy settings, custom terms, pseudonyms and
 * exceptions, and the field masks of its modules. Each call puts its ids into the address with
 * `path` and goes through the given transport, so no state is kept here between calls. Lists and
 * most single records pass through a reader, while the answers of the PATCH calls and of the mask
 * preview are only given a type. The deletions share one rule: an entry that no longer exists
 * counts as deleted.
 */
import { readFieldMaskOverview } from '@/lib/readers/field-masks';
import {
  readCustomTerm,
  readFeedbackAnswer,
  readPrivacyPreview,
  readPseudoException,
  readPseudonymKey,
} from '@/lib/readers/pseudonyms';
import type { FieldMaskSet } from '@/lib/records/field-masks';
import type { CustomTerm, PseudoException, PseudonymKey } from '@/lib/records/pseudonyms';
import { throwUnlessGone } from './api-error';
import { path } from './path';
import {
  isPrivacySettingsAnswer,
  normalizePrivacySettings,
  type PrivacyPatch,
  type PrivacySettings,
} from './privacy-settings';
import { listOf, member } from './responses';
import type { Transport } from './transport';

interface PseudoFeedback {
  kind: 'not_pii' | 'missed';
  term: string;
  type?: string | null;
  share: boolean;
  text?: string;
  start?: number;
  end?: number;
}

/**
 * Both values are unknown because the answer gets this type without a reader, so a view has to
 * check their shape before it uses them.
 */
export interface MaskPreview {
  original: unknown;
  payload: unknown;
}

/**
 * Translates the client's names into those of the service. Saving and previewing both use it, so a
 * preview is asked for with exactly the body that would be saved.
 */
const maskBody = (masks: FieldMaskSet) => ({
  field_paths: masks.redact,
  pseudonym_paths: masks.pseudonymize,
});

export const privacyEndpoints = (api: Transport) => ({
  getPrivacySettings: async (org: string) =>
    normalizePrivacySettings(await api.req('GET', path`/orgs/${org}/privacy/settings`)),
  /** Returns null if the response doesn't contain the new settings. With `legacy`, only the main switch is changed. */
  updatePrivacySettings: async (
    org: string,
    patch: PrivacyPatch,
    legacy = false,
  ): Promise<PrivacySettings | null> => {
    // The legacy body has a single key, so any other change in `patch` is dropped without an
    // error.
    const body = legacy ? { pseudonymization_enabled: patch.enabled } : patch;
    const answer = await api.req('PUT', path`/orgs/${org}/privacy/settings`, body);
    // The answer is checked before it is normalized, so that null stays distinguishable from real
    // settings.
    return isPrivacySettingsAnswer(answer) ? normalizePrivacySettings(answer) : null;
  },

  listPrivacyEntities: async (org: string) =>
    listOf(await api.req('GET', path`/orgs/${org}/privacy/entities`), 'entities', readCustomTerm),
  createPrivacyEntity: async (org: string, value: string, type: string) =>
    api.read(readCustomTerm, 'POST', path`/orgs/${org}/privacy/entities`, {
      entity_value: value,
      entity_type: type,
    }),
  updatePrivacyEntity: async (org: string, entity: string, patch: Partial<Omit<CustomTerm, 'id'>>) =>
    api.req<Partial<CustomTerm>>('PATCH', path`/orgs/${org}/privacy/entities/${entity}`, patch),
  deletePrivacyEntity: async (org: string, entity: string): Promise<void> => {
    // A 404 is swallowed here, so deleting the same entity twice succeeds both times. Other
    // failures still reach the caller.
    await api.req('DELETE', path`/orgs/${org}/privacy/entities/${entity}`).catch(throwUnlessGone);
  },

  previewPrivacy: async (org: string, text: string) =>
    api.read(readPrivacyPreview, 'POST', path`/orgs/${org}/privacy/preview`, { text }),
  sendPseudoFeedback: async (org: string, feedback: PseudoFeedback) =>
    readFeedbackAnswer(await api.req('POST', path`/orgs/${org}/privacy/feedback`, feedback)),

  listPseudoExceptions: async (org: string) =>
    listOf(await api.req('GET', path`/orgs/${org}/privacy/exceptions`), 'exceptions', readPseudoException),
  updatePseudoException: async (
    org: string,
    exception: string,
    patch: Partial<Omit<PseudoException, 'id'>>,
  ) => api.req<Partial<PseudoException>>('PATCH', path`/orgs/${org}/privacy/exceptions/${exception}`, patch),
  deletePseudoException: async (org: string, exception: string): Promise<void> => {
    await api.req('DELETE', path`/orgs/${org}/privacy/exceptions/${exception}`).catch(throwUnlessGone);
  },

  listPseudoKeys: async (org: string) =>
    listOf(await api.req('GET', path`/orgs/${org}/privacy/pseudonyms`), 'pseudonyms', readPseudonymKey),
  lookupPseudoKey: async (org: string, value: string) => {
    const answer = await api.req('POST', path`/orgs/${org}/privacy/pseudonyms/lookup`, { value });
    // An answer without a readable pseudonym becomes null, so a value that has no key is a normal
    // result and not a failure.
    return readPseudonymKey(member(answer, 'pseudonym')) ?? null;
  },
  updatePseudoKey: async (
    org: string,
    key: string,
    patch: Partial<Pick<PseudonymKey, 'entity_type' | 'placeholder'>>,
  ) => api.req<unknown>('PATCH', path`/orgs/${org}/privacy/pseudonyms/${key}`, patch),
  deletePseudoKey: async (org: string, key: string): Promise<void> => {
    await api.req('DELETE', path`/orgs/${org}/privacy/pseudonyms/${key}`).catch(throwUnlessGone);
  },

  getFieldMaskOverview: async (org: string) =>
    api.read(readFieldMaskOverview, 'GET', path`/orgs/${org}/privacy/field-masks`),
  setFieldMasks: async (org: string, module: string, masks: FieldMaskSet): Promise<FieldMaskSet> => {
    const answer = await api.req('PUT', path`/orgs/${org}/modules/${module}/field-masks`, maskBody(masks));
    // Each list falls back on its own to what was sent. If the answer is empty, the result equals
    // `masks`; if it has only `field_paths`, `redact` comes from the service and `pseudonymize`
    // from the argument. An empty list in the answer is kept, because `??` replaces only null and
    // undefined.
    return {
      redact: member<string[] | undefined>(answer, 'field_paths') ?? masks.redact,
      pseudonymize: member<string[] | undefined>(answer, 'pseudonym_paths') ?? masks.pseudonymize,
    };
  },
  previewFieldMasks: async (org: string, module: string, masks: FieldMaskSet) =>
    api.req<MaskPreview>('POST', path`/orgs/${org}/modules/${module}/field-masks/preview`, maskBody(masks)),
});
