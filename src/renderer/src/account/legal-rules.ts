/*
 * Decides what the app asks and shows for a legal consent status, without any state or requests of
 * its own. Most rules start from consentDocuments, which drops document types without texts, so a
 * status with only unknown types counts as having nothing to review.
 */
import type { LegalAcceptanceRequest } from '@/lib/api/account';
import type { LegalAcceptance, LegalConsentDocument, LegalConsentStatus } from '@/lib/records/legal';
import type { TextKey } from '@/lib/texts/translate';

/**
 * This order is also the order of the documents in the request and of the parts in the title key.
 */
const TYPES = ['terms', 'privacy', 'dpa'] as const;
type DocumentType = (typeof TYPES)[number];
export type KnownDocument = LegalConsentDocument & { document_type: DocumentType };

/** Returns the documents that this version has texts for, always in the same order. */
export const consentDocuments = (status: LegalConsentStatus | null): KnownDocument[] =>
  TYPES.flatMap(
    (type) => status?.documents?.find((one): one is KnownDocument => one.document_type === type) ?? [],
  );

/**
 * The action alone isn't enough: without a known document there would be nothing to show.
 */
export const needsLegalConsent = (status: LegalConsentStatus | null): status is LegalConsentStatus =>
  (status?.action === 'ask' || status?.action === 'must') && consentDocuments(status).length > 0;

/**
 * Only a status that blocks work can forbid deferring, and it does so unless can_defer is exactly
 * true.
 */
export const consentDeferrable = (status: LegalConsentStatus): boolean =>
  !status.blocks_work || status.can_defer === true;

export function consentTitleKey(status: LegalConsentStatus): TextKey {
  const types = consentDocuments(status).map((one) => one.document_type);
  // Pending privacy and terms give "terms-privacy", whatever order the service sent. The cast
  // skips the key check, so a new type needs texts for its combinations.
  return `legalConsent.title.${types.join('-') || 'terms'}` as TextKey;
}

export function consentLeadKey(status: LegalConsentStatus): TextKey {
  if (!status.requires_consent) return 'legalConsent.lead.info';
  if (!status.blocks_work) return 'legalConsent.lead.optional';
  return status.can_defer ? 'legalConsent.lead.requiredOnce' : 'legalConsent.lead.required';
}

export const consentButtonKey = (status: LegalConsentStatus): TextKey =>
  status.requires_consent ? 'legalConsent.accept' : 'legalConsent.acknowledge';

export const consentAcceptBody = (status: LegalConsentStatus, locale: string): LegalAcceptanceRequest => ({
  documents: consentDocuments(status).map(({ document_type, version }) => ({ document_type, version })),
  locale,
});

/** Returns the label for reviewing pending documents in the settings; null if there are none. */
export function legalMenuKey(status: LegalConsentStatus | null): TextKey | null {
  if (consentDocuments(status).length === 0) return null;
  return status?.requires_consent ? 'legal.reviewAccept' : 'legal.review';
}

/** Returns what has changed in a document, in the page's language if possible. */
export function consentChangelog({ changelog }: LegalConsentDocument, lang: string): string {
  // Any language but "en" prefers German. An empty text falls back to the other language.
  const { de, en } = changelog ?? {};
  return (lang === 'en' ? en || de : de || en) ?? '';
}

/**
 * Accepted 3 with current 2 still counts as current; a missing version on either side doesn't.
 */
export const isCurrentAcceptance = ({ accepted_version, current_version }: LegalAcceptance): boolean =>
  Boolean(accepted_version) && current_version != null && accepted_version! >= current_version;
