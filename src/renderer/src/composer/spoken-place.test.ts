import { expect, test } from 'vitest';
import { placeAfterEdit, withSpoken } from './spoken-place';

/** The brackets enclose the spoken words, and the bar is the caret. */
test.each([
  ['Hallo [Dank]', 'Hallo Dank Mira|', 'Hallo Vielen Dank Mira'],
  ['[Dank] Mira', 'Hallo |Dank Mira', 'Hallo Vielen Dank Mira'],
  ['[Dank] Mira', 'Hal|Dank Mira', 'HalVielen Dank Mira'],
  ['[Dank] Mira', 'Dank D| Mira', 'Vielen Dank D Mira'],
  ['[Dank]', 'Dank, Mira!|', 'Vielen Dank, Mira!'],
  ['[Danke.]', 'Danke.Mira|', 'Vielen Dank Mira'],
  // Spoken words that the person has changed stay as they are.
  ['[Ich]', 'Ichs, Mira!|', 'Ichs Vielen Dank, Mira!'],
  ['[Ich bin]', 'Ich war| bin', 'Ich war bin Vielen Dank'],
  ['[Ich bin da] Mira', 'Ich bin fort| Mira', 'Ich bin fort Vielen Dank Mira'],
  ['Hallo [Dank] Mira', '|', 'Vielen Dank'],
  // No words have arrived yet, but the person said them before they typed.
  ['Hallo []', 'Hallo D|', 'Hallo Vielen Dank D'],
  ['Hallo[]', 'Hallochen|', 'Hallochen Vielen Dank'],
])('after %j was changed to %j, late words make it %j', (before, after, result) => {
  const text = before.replace(/[[\]]/g, '');
  const at = { start: before.indexOf('['), end: before.indexOf(']') - 1 };
  const place = placeAfterEdit({ text, at }, after.replace('|', ''), after.indexOf('|'));
  expect(withSpoken(place, 'Vielen Dank', true).text).toBe(result);
});
