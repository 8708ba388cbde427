import { expect, test } from 'vitest';
import { afterSave, changedKeys, withOverride } from './patch-form';

test('a field put back to its stored value is no change', () => {
  const base = { name: 'Nord', hours: [22, 7] };
  const edited = withOverride(base, withOverride(base, {}, 'name', 'Süd'), 'hours', [22, 7]);
  expect(changedKeys(base, edited)).toEqual(['name']);
  expect(withOverride(base, edited, 'name', 'Nord')).toEqual({});
});

test.each([
  ['nothing new', { name: 'Süd' }, {}],
  ['written on', { name: 'Südwest' }, { name: 'Südwest' }],
  ['put back', {}, { name: 'Nord' }],
  ['another field', { name: 'Süd', logo: 'x' }, { logo: 'x' }],
])('after a save, what was changed meanwhile is still an edit: %s', (_, over, left) => {
  expect(afterSave({ name: 'Nord', logo: '' }, over, { name: 'Süd' })).toEqual(left);
});
