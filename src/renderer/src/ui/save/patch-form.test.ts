/*
 * Checks that form edits are kept only as real differences from the stored record, also while a
 * save is running.
 */
import { expect, test } from 'vitest';
import { afterSave, changedKeys, withOverride } from './patch-form';

test('a field that is changed back to its stored value doesn’t count as changed', () => {
  const base = { name: 'Nord', hours: [22, 7] };
  const edited = withOverride(base, withOverride(base, {}, 'name', 'Süd'), 'hours', [22, 7]);
  expect(changedKeys(base, edited)).toEqual(['name']);
  expect(withOverride(base, edited, 'name', 'Nord')).toEqual({});
});

test.each([
  ['no new edit', { name: 'Süd' }, {}],
  ['same field edited again', { name: 'Südwest' }, { name: 'Südwest' }],
  ['field changed back', {}, { name: 'Nord' }],
  ['another field edited', { name: 'Süd', logo: 'x' }, { logo: 'x' }],
])('edits made during a save remain unsaved: %s', (_, over, left) => {
  // In the third case `Süd` is now stored, so the unedited form value `Nord` has become a
  // difference and must remain as an edit.
  expect(afterSave({ name: 'Nord', logo: '' }, over, { name: 'Süd' })).toEqual(left);
});
