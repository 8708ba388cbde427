/**
 * Describes the legal documents put to a person and the versions accepted so far. Every field of
 * the status is optional, so code that reads it must cope with an empty object and with null for
 * `accepted`.
 */
export interface LegalConsentDocument {
  document_type: string;
  version: number;
  url?: string | null;
  changelog?: { de?: string; en?: string } | null;
}

export interface LegalAcceptance {
  accepted_version?: number | null;
  accepted_at?: string | null;
  current_version?: number | null;
}

export interface LegalConsentStatus {
  action?: string | null;
  documents?: LegalConsentDocument[];
  /** False if the documents are only for information. */
  requires_consent?: boolean;
  blocks_work?: boolean;
  can_defer?: boolean;
  deferred_until?: string | null;
  pending?: boolean;
  accepted?: Record<string, LegalAcceptance> | null;
}
