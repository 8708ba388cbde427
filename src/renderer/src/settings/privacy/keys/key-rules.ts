import type { PseudonymKey } from '@/lib/records/pseudonyms';
import { PSEUDO_KEY_TYPES } from '../vocabulary';

export type KeyType = (typeof PSEUDO_KEY_TYPES)[number];

export function matchesPseudoFilter({ value, placeholder }: PseudonymKey, search: string): boolean {
  const wanted = search.trim().toLowerCase();
  return [value, placeholder].some((text) => text.toLowerCase().includes(wanted));
}

const KINDS = ['PER', 'ORG', 'LOC', 'EMAIL', 'PHONE'];

/** As which kind a key's value is excluded; some have none. */
export const exceptionKindOf = (type: string): string | null => (KINDS.includes(type) ? type : null);

/** The kind that the dialog starts on. */
export const keyTypeOf = ({ entity_type }: PseudonymKey): KeyType =>
  PSEUDO_KEY_TYPES.find((type) => type === entity_type) ?? 'custom';

/** What of a key was changed. Its own keys the service calls by their code. */
export function keyPatch(key: PseudonymKey, type: KeyType, placeholder: string) {
  const stored = key.entity_type === 'CST' ? 'custom' : key.entity_type;
  return {
    ...(type !== stored && { entity_type: type }),
    ...(placeholder !== key.placeholder && { placeholder }),
  };
}
