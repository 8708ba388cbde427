import { expect, test } from 'vitest';
import { chooseContext } from './context';

test.each([
  ['a stored personal context wins over the profile', null, 'nordlicht', ['nordlicht'], null],
  ['an organisation that is gone gives way to the profile', 'weg', 'nordlicht', ['nordlicht'], 'nordlicht'],
  ['both gone leave the personal context', 'weg', 'auch-weg', ['nordlicht'], null],
  ['an unknown list refuses nothing', 'weg', 'nordlicht', null, 'weg'],
  ['nothing stored takes the profile', undefined, 'nordlicht', ['nordlicht'], 'nordlicht'],
])('%s', (_name, stored, own, orgIds, context) => {
  expect(chooseContext(stored, own, orgIds)).toBe(context);
});
