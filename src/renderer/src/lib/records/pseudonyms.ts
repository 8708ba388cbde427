/** A term that is always replaced by a pseudonym in the organisation. */
export interface CustomTerm {
  id: string;
  entity_value: string;
  entity_type: string;
}

/** A term that is never replaced by a pseudonym. */
export interface PseudoException {
  id: string;
  term: string;
  label: string | null;
}

export interface PseudonymKey {
  id: string;
  value: string;
  placeholder: string;
  entity_type: string;
  last_seen_at?: string | null;
  edited?: boolean;
  /** Whether the value is excluded from replacement. Only present in the result of a lookup. */
  excluded?: boolean;
}

export interface PrivacyPreview {
  enabled: boolean;
  replaced: number;
  parts: { text: string; original?: string; type?: string }[];
}

export interface FeedbackAnswer {
  exception?: PseudoException;
  stored?: boolean;
  share_available?: boolean;
  share_blocked?: string;
}
