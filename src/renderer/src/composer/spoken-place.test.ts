import { expect, test } from 'vitest';
import { placeAfterEdit, withSpoken } from './spoken-place';

/** What was said stands between the brackets, the caret at the bar. */
test.each([
  ['Hallo [Dank]', 'Hallo Dank Mira|', 'Hallo Vielen Dank Mira'],
  ['[Dank] Mira', 'Hallo |Dank Mira', 'Hallo Vielen Dank Mira'],
  ['[Dank] Mira', 'Hal|Dank Mira', 'HalVielen Dank Mira'],
  ['[Dank] Mira', 'Dank D| Mira', 'Vielen Dank D Mira'],
  ['[Dank]', 'Dank, Mira!|', 'Vielen Dank, Mira!'],
  ['[Danke.]', 'Danke.Mira|', 'Vielen Dank Mira'],
  // Who changes the words themselves keeps them so.
  ['[Ich]', 'Ichs, Mira!|', 'Ichs Vielen Dank, Mira!'],
  ['[Ich bin]', 'Ich war| bin', 'Ich war bin Vielen Dank'],
  ['[Ich bin da] Mira', 'Ich bin fort| Mira', 'Ich bin fort Vielen Dank Mira'],
  ['Hallo [Dank] Mira', '|', 'Vielen Dank'],
  // Nothing was told yet, but all of it was said before.
  ['Hallo []', 'Hallo D|', 'Hallo Vielen Dank D'],
  ['Hallo[]', 'Hallochen|', 'Hallochen Vielen Dank'],
])('after %j has become %j, words that come late make it %j', (before, after, result) => {
  const text = before.replace(/[[\]]/g, '');
  const at = { start: before.indexOf('['), end: before.indexOf(']') - 1 };
  const place = placeAfterEdit({ text, at }, after.replace('|', ''), after.indexOf('|'));
  expect(withSpoken(place, 'Vielen Dank', true).text).toBe(result);
});
