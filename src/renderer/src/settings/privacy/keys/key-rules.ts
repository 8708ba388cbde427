import type { PseudonymKey } from '@/lib/records/pseudonyms';
import { PSEUDO_KEY_TYPES } from '../vocabulary';

export type KeyType = (typeof PSEUDO_KEY_TYPES)[number];

export function matchesPseudoFilter({ value, placeholder }: PseudonymKey, search: string): boolean {
  const wanted = search.trim().toLowerCase();
  return [value, placeholder].some((text) => text.toLowerCase().includes(wanted));
}

const KINDS = ['PER', 'ORG', 'LOC', 'EMAIL', 'PHONE'];

/** Returns the kind under which a pseudonym's original value can be excluded from replacement, or null for none. */
export const exceptionKindOf = (type: string): string | null => (KINDS.includes(type) ? type : null);

/** Returns the kind that is selected when the dialog for editing a pseudonym opens. */
export const keyTypeOf = ({ entity_type }: PseudonymKey): KeyType =>
  PSEUDO_KEY_TYPES.find((type) => type === entity_type) ?? 'custom';

/** Returns the changed fields of a pseudonym. The service uses the code `CST` for the kind `custom`. */
export function keyPatch(key: PseudonymKey, type: KeyType, placeholder: string) {
  const stored = key.entity_type === 'CST' ? 'custom' : key.entity_type;
  return {
    ...(type !== stored && { entity_type: type }),
    ...(placeholder !== key.placeholder && { placeholder }),
  };
}
