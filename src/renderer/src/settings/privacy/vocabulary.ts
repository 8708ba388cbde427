import type { PseudonymSpan } from 'bolm-ui/privacy/spans';
import { escapePattern } from 'bolm-ui/privacy/split-terms';
import { type TextKey, translate } from '@/lib/texts/translate';

/** The kinds of values that an organisation can exclude from pseudonymisation. */
export const EXCEPTION_KINDS = [
  'PER',
  'ORG',
  'LOC',
  'EMAIL',
  'PHONE',
  'IBAN',
  'ID',
  'DATE_BIRTH',
  'HEALTH',
] as const;

export const PSEUDO_KEY_TYPES = ['PER', 'ORG', 'LOC', 'PRD', 'EMAIL', 'PHONE', 'custom'] as const;

export const PSEUDO_KEY_PATTERN = /^[A-Z]{3}_[a-z0-9]{4}$/;

const KEY_TYPE_LABELS: Readonly<Record<string, TextKey>> = {
  PER: 'privacy.type.PER',
  ORG: 'privacy.type.ORG',
  LOC: 'privacy.type.LOC',
  PRD: 'privacy.type.PRD',
  EMAIL: 'privacy.exceptionKind.EMAIL',
  PHONE: 'privacy.exceptionKind.PHONE',
};

export const pseudoKeyTypeLabel = (type: string): string =>
  translate(KEY_TYPE_LABELS[type] ?? 'privacy.type.custom');

type TermSpan = Omit<PseudonymSpan, 'type'>;

/** Returns all occurrences of a term, ignoring case. */
export function findTermSpans(text: string, term: string, placeholder: string): TermSpan[] {
  const wanted = term.trim();
  if (!wanted) return [];
  // Lower-casing the text would make some letters longer and shift all later positions.
  const pattern = new RegExp(escapePattern(wanted), 'giu');
  return [...text.matchAll(pattern)].map(({ index, 0: original }) => ({
    start: index,
    end: index + original.length,
    original,
    placeholder,
  }));
}
