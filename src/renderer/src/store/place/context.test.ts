/*
 * Checks which context `chooseContext` picks from the stored one, that of the profile and the
 * loaded organisations.
 */
import { expect, test } from 'vitest';
import { chooseContext } from './context';

// A stored null is a choice of the personal context, while undefined means that nothing is stored.
// A null list rules out no organisation, so `weg` is kept.
test.each([
  ['a stored personal context wins over the profile', null, 'nordlicht', ['nordlicht'], null],
  [
    'if the stored organisation is gone, that of the profile is chosen',
    'weg',
    'nordlicht',
    ['nordlicht'],
    'nordlicht',
  ],
  ['if both organisations are gone, the personal context is chosen', 'weg', 'auch-weg', ['nordlicht'], null],
  ['if the organisations couldn’t be loaded, the stored one is chosen', 'weg', 'nordlicht', null, 'weg'],
  [
    'if nothing is stored, the organisation of the profile is chosen',
    undefined,
    'nordlicht',
    ['nordlicht'],
    'nordlicht',
  ],
])('%s', (_name, stored, own, orgIds, context) => {
  expect(chooseContext(stored, own, orgIds)).toBe(context);
});
