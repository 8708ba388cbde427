/*
 * Checks the catalogue of texts without rendering anything. The files of texts are loaded as
 * modules, while all other checks read the source files as plain strings and find keys and imports
 * with regular expressions. `homes` links both sides: it maps a key to its file, and is filled
 * while `twice` is computed, so it must stay above the tests that read it. The last test follows
 * imports from each entry and compares the keys used with the files of texts reached.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

const PAGE = join(import.meta.dirname, '../..');
type Texts = Record<'de' | 'en', Record<string, string>>;

const files = Object.entries(
  import.meta.glob<{ texts: Texts }>('../../**/*texts.ts', { eager: true, base: '../..' }),
)
  // The small windows have their own texts.
  .filter(([name]) => !name.startsWith('./windows/'))
  .map(([name, { texts }]) => ({ name: name.replace('./', ''), ...texts }));

const sources = new Map(
  readdirSync(PAGE, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.tsx?$/.test(name) && !/\.test\.tsx?$/.test(name))
    .map((name) => [name, readFileSync(join(PAGE, name), 'utf8')]),
);

/**
 * Sorted and without repeats, so a translation may reorder or repeat its placeholders.
 */
const marks = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort();

test('both languages have the same placeholders and marked paths', () => {
  const different = files.flatMap(({ de, en }) =>
    Object.entries(en).filter(([key, english]) => {
      const german = de[key]!;
      // Arrays are compared by identity, so the template strings turn both lists into text such as
      // `{a},{b}` first.
      return `${marks(german)}` !== `${marks(english)}` || german.includes('[[') !== english.includes('[[');
    }),
  );
  expect(different).toEqual([]);
});

/** Text key → name of the file that defines it. */
const homes = new Map<string, string>();
/**
 * Filling `homes` is a side effect of this filter. A key that was seen before lands in `twice`,
 * and `homes` then names the later file.
 */
const twice = files.flatMap(({ name, de }) =>
  Object.keys(de).filter((key) => {
    const known = homes.has(key);
    homes.set(key, name);
    return known;
  }),
);

test('no text is defined twice, and a variant for Windows is in the same file as its original', () => {
  // The suffix has four characters, so `os.title@win` is looked up as `os.title`. A variant
  // without an original gives undefined here and is reported too.
  const astray = [...homes].filter(
    ([key, home]) => key.endsWith('@win') && homes.get(key.slice(0, -4)) !== home,
  );
  expect({ twice, astray }).toEqual({ twice: [], astray: [] });
});

function resolve(from: string, path: string): string | undefined {
  // From `modules/connection.ts`, `./texts` becomes `modules/texts` and then `modules/texts.ts`. A
  // package such as `bolm-ui/button` gives false, so packages aren't followed.
  const base = path.startsWith('@/') ? path.slice(2) : path.startsWith('.') && join(dirname(from), path);
  return base ? [`${base}.ts`, `${base}.tsx`].find((name) => sources.has(name)) : undefined;
}

function imports(name: string, pattern: RegExp): string[] {
  return [...sources.get(name)!.matchAll(pattern)].flatMap(([, path]) => resolve(name, path!) ?? []);
}

/** Returns all modules that are loaded together with the given one. */
function chunkOf(entry: string): Set<string> {
  const chunk = new Set([entry]);
  // A Set also visits entries that are added during the loop, so this follows imports of imports.
  // Known names aren't added again, which ends cycles.
  for (const name of chunk) {
    for (const found of imports(name, /^(?:import|export) (?!type )(?:[^;']* from )?'([^']+)'/gm)) {
      chunk.add(found);
    }
  }
  return chunk;
}

/** Returns the text keys that a module uses, including those that it builds from a prefix. */
function keysIn(name: string): string[] {
  if (name.endsWith('texts.ts')) return [];
  const source = sources.get(name)!;
  const whole = [...source.matchAll(/'([\w@-]+(?:\.[\w@-]+)+)'/g)].map(([, key]) => key!);
  // A template such as `modmgr.status.${status}` yields the start `modmgr.status.`, and then every
  // key with that start counts as used.
  const begun = [...source.matchAll(/`([\w-]+\.(?:[\w-]+\.)*[\w-]*)\$\{/g)].map(([, start]) => start!);
  return [...homes.keys()].filter(
    (key) => whole.includes(key) || begun.some((start) => key.startsWith(start)),
  );
}

test('code that is loaded later imports the texts that it shows', () => {
  const start = chunkOf('main.tsx');
  const workspace = new Set([...start, ...chunkOf('app/workspace-layout.tsx')]);
  const late = [...sources.keys()].flatMap((name) => imports(name, /(?<!typeof )\bimport\('([^']+)'\)/g));
  const missing = ['main.tsx', ...late].flatMap((entry) => {
    const chunk = chunkOf(entry);
    // The two first entries may rely only on what `main.tsx` loads. Other late code may also rely
    // on the workspace.
    const before = entry === 'main.tsx' || entry === 'app/workspace-layout.tsx' ? start : workspace;
    return [...chunk].flatMap((name) =>
      keysIn(name)
        .filter((key) => !chunk.has(homes.get(key)!) && !before.has(homes.get(key)!))
        .map((key) => `${entry} shows ${key} (${name}) without importing ${homes.get(key)}`),
    );
  });
  expect([...new Set(missing)]).toEqual([]);
});
