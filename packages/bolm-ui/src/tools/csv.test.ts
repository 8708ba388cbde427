import { expect, it } from 'vitest';
import { csvBlob } from './csv';

it('quotes what needs it and lets no cell run as a formula', async () => {
  const blob = csvBlob([
    ['Größe', 'a,b', 'say "hi"'],
    ['=HYPERLINK("x")', '-12,5 %', '-cmd|x'],
  ]);
  // The byte order mark is dropped by text().
  expect(await blob.text()).toBe('Größe,"a,b","say ""hi"""\r\n"\'=HYPERLINK(""x"")","-12,5 %",\'-cmd|x');
});
