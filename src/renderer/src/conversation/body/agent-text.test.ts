/*
 * Checks how much of an answer counts as heard, with the heard words given without punctuation.
 */
import { expect, test } from 'vitest';
import { heardEnd } from './agent-text';

test.each<[string, string, string | null]>([
  ['Ja, das geht. Morgen um neun?', 'ja das geht', 'Ja, das geht.'],
  ['**Ja**, das geht.', 'Ja das geht', '**Ja**, das geht.'],
  ['Ja, das geht.', '', ''],
  ['Ja, das geht.', 'Nein', null],
  ['Ja', 'Ja das geht', null],
])('if the person heard %j up to the words %j, the heard part is %j', (content, heard, part) => {
  const end = heardEnd(content, heard);
  // Keeps null apart from 0, which means that nothing was heard yet.
  expect(end === null ? null : content.slice(0, end)).toBe(part);
});
