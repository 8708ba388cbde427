import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { catalog } from './catalog';

const PAGE = join(import.meta.dirname, '../..');

const files = readdirSync(PAGE, { recursive: true, encoding: 'utf8' })
  .filter((name) => /\.tsx?$/.test(name) && !/\.test\.tsx?$/.test(name))
  .map((name) => ({ name, source: readFileSync(join(PAGE, name), 'utf8') }));

const marks = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort();

test('every text that the code names exists', () => {
  const missing = files.flatMap(({ name, source }) =>
    [...source.matchAll(/\b(?:translate|lookupText)\(\s*'([^']+)'/g)]
      .map(([, key]) => key!)
      .filter((key) => !Object.hasOwn(catalog.de, key))
      .map((key) => `${name}: ${key}`),
  );
  expect(missing).toEqual([]);
});

test('both languages have the same placeholders and marked paths', () => {
  const different = Object.entries(catalog.en).filter(([key, english]) => {
    const german = catalog.de[key] ?? '';
    return `${marks(german)}` !== `${marks(english)}` || german.includes('[[') !== english.includes('[[');
  });
  expect(different).toEqual([]);
});

/** These read the same in both languages. */
const GERMAN_ONLY = ['dev1.sub', 'dev1.version', 'notify.system', 'notify.system@win'];

test('nobody who reads English meets German', () => {
  const untranslated = Object.keys(catalog.de).filter((key) => !Object.hasOwn(catalog.en, key));
  expect(untranslated.sort()).toEqual(GERMAN_ONLY);
  expect(Object.keys(catalog.en).filter((key) => !Object.hasOwn(catalog.de, key))).toEqual([]);
});

test('a text of Windows stands beside the one it replaces', () => {
  const alone = Object.keys(catalog.de).filter(
    (key) => key.endsWith('@win') && !(key.slice(0, -4) in catalog.de),
  );
  expect(alone).toEqual([]);
});

test('no text is defined twice, and every file of texts is part of the catalog', () => {
  const homes = new Map<string, string>();
  const faults: string[] = [];
  for (const { name, source } of files.filter((file) => /texts\.ts$/.test(file.name))) {
    const german = source.slice(source.indexOf('de: {'), source.indexOf('en: {'));
    for (const [, key] of german.matchAll(/^ {4}'?([\w.@-]+)'?:\s/gm)) {
      const home = homes.get(key!);
      if (home) faults.push(`${key}: ${home} and ${name}`);
      if (!Object.hasOwn(catalog.de, key!)) faults.push(`${key}: ${name} is not registered`);
      homes.set(key!, name);
    }
  }
  expect(faults).toEqual([]);
});
