/*
 * Checks how language codes become names, flags, short codes and search matches, with German as
 * the page language.
 */
import { expect, test } from 'vitest';
import { flagEmoji, languageInfo, languageShortCode, matchesLanguageQuery } from './language-info';

test.each([
  ['pt_BR', { code: 'pt-br', region: 'BR', tip: 'Portugiesisch (Brasilien) · pt-BR' }],
  ['it', { code: 'it', region: 'IT', own: 'Italiano', tip: 'Italienisch · it' }],
  ['en', { code: 'en', region: 'GB', own: 'English' }],
  ['ar', { code: 'ar', region: null, tip: 'Arabisch · ar' }],
  ['ar-eg', { code: 'ar-eg', region: 'EG' }],
  ['es-419', { code: 'es-419', region: null }],
  ['zh-Hant', { code: 'zh-hant', region: 'CN' }],
  ['x!', { own: 'X!', region: null }],
])('knows the language %s', (code, known) => {
  // Compares only the listed fields, so a row can leave out the rest. For "x!" the platform has no
  // name, and the given code itself is capitalised to "X!".
  expect(languageInfo(code, 'de')).toMatchObject(known);
});

test('writes flags and short codes, and finds a language by any of its names', () => {
  expect([flagEmoji('DE'), languageShortCode('fil-PH')]).toEqual(['🇩🇪', 'FIL']);
  const french = languageInfo('fr', 'de');
  // The queries match the own name, the German name and the tip; "deutsch" matches nothing.
  expect(
    ['franç', 'Französ', 'fr-FR', 'deutsch'].map((query) => matchesLanguageQuery(french, query)),
  ).toEqual([true, true, true, false]);
});
