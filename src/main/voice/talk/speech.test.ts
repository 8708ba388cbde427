import { expect, test } from 'vitest';
import { joinSegments, speechLocale } from './speech';

test('recognised pieces are joined in the order of their numbers', () => {
  const pieces = [
    [10, 'nach  Hause.'],
    [2, ' Ich gehe '],
    [3, ' '],
  ] as const;
  expect(joinSegments(new Map(pieces))).toBe('Ich gehe nach Hause.');
});

test('the spoken language follows that of the computer', () => {
  const locales = ['', 'fr', 'en', 'en_GB', 'EN-us', 'de-AT'];
  expect(locales.map(speechLocale)).toEqual(['de-DE', 'de-DE', 'en-US', 'en-GB', 'en-US', 'de-DE']);
});
