/*
 * Compares the complete CSV text in both languages, including separators, decimal signs and
 * quoting.
 */
import { expect, it } from 'vitest';
import { setKitLanguage } from '../language';
import { csvBlob } from './csv';

it.each([
  ['en', 'Größe,"a,b","say ""hi""",-1.5\r\n"\'=HYPERLINK(""x"")","-12,5 %",\'-cmd|x'],
  ['de', 'Größe;"a,b";"say ""hi""";-1,5\r\n"\'=HYPERLINK(""x"")";"-12,5 %";\'-cmd|x'],
] as const)('quotes special characters and lets no cell run as a formula, in %s', async (language, text) => {
  // The language is shared state that `csvBlob` reads when called, so it must be set first.
  setKitLanguage(language);
  const blob = csvBlob([
    ['Größe', 'a,b', 'say "hi"', -1.5],
    ['=HYPERLINK("x")', '-12,5 %', '-cmd|x'],
  ]);
  // `text()` removes the byte order mark.
  expect(await blob.text()).toBe(text);
});
