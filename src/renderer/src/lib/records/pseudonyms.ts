/** A term that the organisation always has replaced. */
export interface CustomTerm {
  id: string;
  entity_value: string;
  entity_type: string;
}

/** A value that is never replaced. */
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
  /** Only in look-ups: the value is excluded from replacement. */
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
