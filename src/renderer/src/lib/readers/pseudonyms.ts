/*
 * Checks the terms, exceptions and keys used to replace names and other data in texts, a preview
 * of the result, and the answer to feedback.
 */
import type {
  CustomTerm,
  FeedbackAnswer,
  PrivacyPreview,
  PseudoException,
  PseudonymKey,
} from '@/lib/records/pseudonyms';
import { exactly, flag, id, list, number, orNull, record, text } from './reader';

export const readCustomTerm = record<CustomTerm>({ id, entity_value: id, entity_type: text }, {});
export const readPseudoException = record<PseudoException>({ id, term: id, label: orNull(text) }, {});
/**
 * `value` and `placeholder` are read with `id`, because a key with either of them empty is
 * dropped.
 */
export const readPseudonymKey = record<PseudonymKey>(
  { id, value: id, placeholder: id, entity_type: text },
  { last_seen_at: orNull(text), edited: flag, excluded: flag },
);

export const readPrivacyPreview = record<PrivacyPreview>(
  {
    enabled: flag,
    replaced: number,
    parts: list(record<PrivacyPreview['parts'][number]>({ text }, { original: text, type: text })),
  },
  {},
);

/**
 * All fields are optional. An unusable exception is removed, and `stored` stays missing unless it
 * is a boolean, so missing and false remain distinct.
 */
export const readFeedbackAnswer = record<FeedbackAnswer>(
  {},
  {
    exception: readPseudoException,
    stored: exactly('boolean'),
    share_available: exactly('boolean'),
    share_blocked: text,
  },
);
