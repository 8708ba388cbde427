/*
 * Checks how text becomes a list of addresses, both when it is taken over as a whole and while an
 * address is still being typed.
 */
import { expect, test } from 'vitest';
import { addressesToSend, takeAddresses } from './invite-addresses';

test.each([
  [
    'different separators',
    'a@x.de, B@x.de;c@sub.x.de',
    { list: ['old@x.de', 'a@x.de', 'b@x.de', 'c@sub.x.de'] },
  ],
  ['duplicates and a known address', 'a@x.de a@x.de OLD@x.de', { list: ['old@x.de', 'a@x.de'] }],
  ['one valid, two invalid', 'a@x.de, word, b@', { list: ['old@x.de'], invalid: 'word' }],
  ['two at signs', 'a@@x.de', { list: ['old@x.de'], invalid: 'a@@x.de' }],
  ['no dot after the at sign', 'a@localhost', { list: ['old@x.de'], invalid: 'a@localhost' }],
  ['nothing', ' , ', { list: ['old@x.de'] }],
])('adds the addresses in a text only if all are valid: %s', (_, text, taken) => {
  expect(takeAddresses(['old@x.de'], text)).toEqual(taken);
});

test('the address being typed counts as soon as it is valid', () => {
  expect(addressesToSend(['a@x.de'], 'b@x')).toEqual(['a@x.de']);
  expect(addressesToSend(['a@x.de'], 'b@x.de')).toEqual(['a@x.de', 'b@x.de']);
});
