/*
 * Rebuilds a value recursively and compares the path of each nested value with the mask lists. The
 * check precedes the descent, so a masked object is replaced whole.
 */
import { createHash } from 'node:crypto';
import type { FieldMaskSet } from '@/lib/records/field-masks';

export const MASK_PLACEHOLDER = '[ausgeblendet]';

const code = (value: unknown) =>
  `PSN_${createHash('sha256').update(JSON.stringify(value)).digest('hex').slice(0, 6)}`;

/** Returns an event as agents receive it, with the masked fields hidden or replaced by codes. */
export function masked(value: unknown, masks: FieldMaskSet, path = ''): unknown {
  if (path && value !== null && masks.redact.includes(path)) return MASK_PLACEHOLDER;
  if (path && value !== null && masks.pseudonymize.includes(path)) return code(value);
  // All items share one path: `to[*].email` covers the address in each entry of `to`.
  if (Array.isArray(value)) return value.map((item) => masked(item, masks, `${path}[*]`));
  if (typeof value !== 'object' || value === null) return value;
  const entries = Object.entries(value).map(([key, item]) => [
    key,
    masked(item, masks, path ? `${path}.${key}` : key),
  ]);
  return Object.fromEntries(entries);
}
