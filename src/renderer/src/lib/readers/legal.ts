/*
 * Checks which legal documents a person has to accept and which versions were accepted. Versions
 * on both sides go through `version`, so they compare as numbers.
 */
import { isRecord } from 'bolm-ui/fields';
import type { LegalAcceptance, LegalConsentDocument, LegalConsentStatus } from '@/lib/records/legal';
import { flag, id, list, orNull, record, text } from './reader';

/** Returns the version as a number, even if the service sent it as text, because versions are compared. */
const version = (value: unknown): number | undefined => {
  // Blank text is excluded because `Number('')` is 0, which would pass as a version. "3" becomes
  // 3.
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  // "3a" gives NaN and so undefined. That drops a document, but only sets an accepted version to
  // null.
  return Number.isFinite(number) ? (number as number) : undefined;
};

const readDocument = record<LegalConsentDocument>(
  { document_type: id, version },
  { url: orNull(text), changelog: orNull(record<{ de?: string; en?: string }>({}, { de: text, en: text })) },
);

const readAcceptance = record<LegalAcceptance>(
  {},
  { accepted_version: orNull(version), accepted_at: orNull(text), current_version: orNull(version) },
);

/**
 * Checks a map from document type to acceptance. An entry that isn't a record is left out without
 * losing the others. The map is a new object even if all entries are valid.
 */
function readAcceptances(value: unknown): Record<string, LegalAcceptance> | undefined {
  if (!isRecord(value)) return undefined;
  return Object.fromEntries(
    Object.entries(value).flatMap(([type, entry]) => {
      const acceptance = readAcceptance(entry);
      return acceptance ? [[type, acceptance]] : [];
    }),
  );
}

export const readLegalConsent = record<LegalConsentStatus>(
  {},
  {
    action: orNull(text),
    documents: list(readDocument),
    requires_consent: flag,
    blocks_work: flag,
    can_defer: flag,
    deferred_until: orNull(text),
    pending: flag,
    accepted: orNull(readAcceptances),
  },
);
