/*
 * Checks the pure functions behind the mask settings: modes and changes of a mask set, valid
 * paths, rows and recommendations, labels, summary texts and the comparison of example events. The
 * functions take plain objects and return new values, so the tests share small fixtures and need
 * no rendering.
 */
import { expect, test } from 'vitest';
import type { FieldMaskModule } from '@/lib/records/field-masks';
import {
  FIELD_PATH_PATTERN,
  fieldMaskMode,
  fieldPathLabel,
  maskFieldRows,
  privacyModeDiff,
  protectedTotalText,
  recommendedFieldMasks,
  setFieldMaskMode,
} from './masks';
import { compareSamples, pathIndexSuffix } from './sample';
import './texts';

const masks = (redact: string[] = [], pseudonymize: string[] = []) => ({ redact, pseudonymize });
/**
 * `old` is masked but is not among the fields, which makes it a custom path. The cast allows
 * leaving out properties that these functions do not read here.
 */
const module = {
  fields: [{ path: 'a', kind: 'text', recommended: 'pseudonymize' }],
  masks: masks(['old']),
} as unknown as FieldMaskModule;

test('redaction takes precedence over a pseudonym, and both can be removed', () => {
  const both = masks(['a'], ['a']);
  expect(fieldMaskMode(both, 'a')).toBe('redact');
  expect(setFieldMaskMode(both, 'a', 'visible')).toEqual(masks());
});

test.each([
  ['moved to the other list', masks([], ['a']), masks(['a']), 1],
  ['in another order', masks(['a', 'b']), masks(['b', 'a']), 0],
])('changes are counted by path: %s', (_, saved, edited, count) => {
  // Moving `a` from one list to the other changes one mode, so it counts as 1 and not as a removal
  // plus an addition.
  expect(privacyModeDiff(saved, edited)).toBe(count);
});

test.each([
  ['items[*].email', true],
  ['a.b_c.d1', true],
  ['items[0].email', false],
  ['.a', false],
  ['a.', false],
  ['a..b', false],
  ['a b', false],
  ['a[*][*]', false],
])('%s is a valid path: %s', (path, valid) => {
  // Only a literal `[*]` is accepted, at most once after each name.
  expect(FIELD_PATH_PATTERN.test(path)).toBe(valid);
});

test('a custom path keeps its row when it is unmasked, and its mode when recommendations are applied', () => {
  // The edited set no longer contains `old`, which is listed because the loaded masks still do.
  // `own` comes from the edited set.
  expect(maskFieldRows(module, masks([], ['own'])).map(({ path }) => path)).toEqual(['a', 'old', 'own']);
  expect(recommendedFieldMasks(module, masks(['own']))).toEqual(masks(['own'], ['a']));
});

test('turns a path into a readable label', () => {
  expect(fieldPathLabel('event.user_profile.email')).toBe('Email (event › user profile)');
  expect(fieldPathLabel('fromAddress')).toBe('From address');
});

test('uses singular and plural correctly for protected fields and modules', () => {
  // The expected texts are German, and nothing in this test sets the language.
  const total = (...all: ReturnType<typeof masks>[]) => protectedTotalText(all);
  expect(total(masks())).toBe('Noch keine Felder geschützt');
  // A set without masks is left out of the module count, so two sets give one module.
  expect(total(masks(['a']), masks())).toBe('1 Feld in 1 Modul geschützt');
  expect(total(masks(['a', 'b'], ['c']))).toBe('3 Felder in 1 Modul geschützt');
  expect(total(masks(['a']), masks(['b']))).toBe('2 Felder in 2 Modulen geschützt');
});

test('compares an event value by value', () => {
  const values = compareSamples(
    { tags: ['x', 'y'], to: [{ email: 'z' }], none: [] },
    { tags: ['x', '?'], to: [{ email: 'z' }], none: [] },
  );
  // `none` gives no entry, because an empty list has no values to compare.
  expect(values.map(({ path, starPath, changed }) => [path, starPath, changed])).toEqual([
    ['tags[0]', 'tags[*]', false],
    ['tags[1]', 'tags[*]', true],
    ['to[0].email', 'to[*].email', false],
  ]);
  // Indices start at 0 and the displayed numbers at 1. Only an index at the end of the path
  // counts.
  expect([pathIndexSuffix('tags[1]'), pathIndexSuffix('to[0].email')]).toEqual([' 2', '']);
});
