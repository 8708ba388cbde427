import type { FieldMaskMode, FieldMaskModule, FieldMaskSet, MaskField } from '@/lib/records/field-masks';
import { currentLang, translate } from '@/lib/texts/translate';

export const FIELD_MASK_MODES = ['visible', 'pseudonymize', 'redact'] as const;
export const NO_MASKS: FieldMaskSet = { redact: [], pseudonymize: [] };

/** Names separated by dots; `[*]` stands for every item of a list. */
export const FIELD_PATH_PATTERN = /^[a-zA-Z0-9_]+(\[\*\])?(\.([a-zA-Z0-9_]+(\[\*\])?))*$/;

export function fieldMaskMode({ redact, pseudonymize }: FieldMaskSet, path: string): FieldMaskMode {
  if (redact.includes(path)) return 'redact';
  return pseudonymize.includes(path) ? 'pseudonymize' : 'visible';
}

export function setFieldMaskMode(masks: FieldMaskSet, path: string, mode: FieldMaskMode): FieldMaskSet {
  const list = (name: 'redact' | 'pseudonymize') => [
    ...masks[name].filter((each) => each !== path),
    ...(mode === name ? [path] : []),
  ];
  return { redact: list('redact'), pseudonymize: list('pseudonymize') };
}

/** Returns the paths of the fields whose mode differs between the two sets of masks. */
function changedPaths(saved: FieldMaskSet, edited: FieldMaskSet): string[] {
  const paths = new Set([saved, edited].flatMap((masks) => [...masks.redact, ...masks.pseudonymize]));
  return [...paths].filter((path) => fieldMaskMode(saved, path) !== fieldMaskMode(edited, path));
}

export const privacyModeDiff = (saved: FieldMaskSet, edited: FieldMaskSet): number =>
  changedPaths(saved, edited).length;

/** Applies the changes between `saved` and `edited` to the set `now`. */
export const withFieldMaskEdits = (
  now: FieldMaskSet,
  saved: FieldMaskSet,
  edited: FieldMaskSet,
): FieldMaskSet =>
  changedPaths(saved, edited).reduce(
    (masks, path) => setFieldMaskMode(masks, path, fieldMaskMode(edited, path)),
    now,
  );

export const sameFieldMasks = (a: FieldMaskSet, b: FieldMaskSet): boolean => privacyModeDiff(a, b) === 0;

export const fieldMaskCount = ({ redact, pseudonymize }: FieldMaskSet): number =>
  new Set([...redact, ...pseudonymize]).size;

/** Sets every field of the module to its recommended mode. Paths that the person has added keep theirs. */
export const recommendedFieldMasks = ({ fields }: FieldMaskModule, masks: FieldMaskSet): FieldMaskSet =>
  fields.reduce((now, { path, recommended = 'visible' }) => setFieldMaskMode(now, path, recommended), masks);

/**
 * Returns the module's own fields, then other paths that have a mask. A path with a saved mask stays listed after the
 * person removes the mask.
 */
export function maskFieldRows({ fields, masks: loaded }: FieldMaskModule, masks: FieldMaskSet): MaskField[] {
  const known = new Set(fields.map(({ path }) => path));
  const masked = [loaded, masks].flatMap(({ redact, pseudonymize }) => [...redact, ...pseudonymize]);
  const others = [...new Set(masked)].filter((path) => !known.has(path));
  return [...fields, ...others.map((path) => ({ path, kind: 'other', custom: true }))];
}

export function fieldPathLabel(path: string): string {
  const parts = path
    .split('.')
    .map((part) =>
      part
        .replaceAll('[*]', '')
        .replace(/([a-z])([A-Z])/g, '$1 $2')
        .replaceAll('_', ' ')
        .trim()
        .toLowerCase(),
    )
    .filter(Boolean);
  const last = parts.pop() ?? '';
  const label = last.charAt(0).toUpperCase() + last.slice(1);
  return parts.length > 0 ? `${label} (${parts.join(' › ')})` : label;
}

export const fieldLabel = ({ label, path }: MaskField): string =>
  label?.[currentLang()] || label?.de || fieldPathLabel(path);

export const maskModuleName = ({ translations, display_name }: FieldMaskModule): string =>
  translations?.[currentLang()]?.display_name || display_name;

export const eventName = ({ event }: FieldMaskModule): string =>
  event?.label?.[currentLang()] || event?.label?.de || '';

export function protectedCountText(n: number): string {
  if (n === 0) return translate('fm.protectedNone');
  return n === 1 ? translate('fm.protectedOne') : translate('fm.protectedMany', { n });
}

/** Summarises how many fields are protected in how many modules. */
export function protectedTotalText(masks: readonly FieldMaskSet[]): string {
  const counts = masks.map(fieldMaskCount).filter(Boolean);
  const n = counts.reduce((sum, count) => sum + count, 0);
  const m = counts.length;
  if (m === 0) return translate('fm.protectedNone');
  if (m > 1) return translate('fm.summary', { n, m });
  return translate(n === 1 ? 'fm.summaryOne' : 'fm.summaryOneMod', { n, m });
}

export const fieldMatches = (module: FieldMaskModule, row: MaskField, search: string): boolean =>
  [maskModuleName(module), fieldLabel(row), row.path, row.example ?? ''].some((text) =>
    text.toLowerCase().includes(search),
  );
