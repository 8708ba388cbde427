/*
 * Keeps the table of failure texts in step with the native sources, and checks how `helperFailure`
 * turns an answer into German and English text.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { FAILURES, helperFailure } from './helper-failures';

test('every error code of the native programs has a text', () => {
  const sources = readdirSync('native', { recursive: true, encoding: 'utf8' }).filter((name) =>
    /\.(swift|cs)$/.test(name),
  );
  // Finds only codes written as a literal first argument, as in `fail("unknown-key"`.
  const reported = sources.flatMap((name) =>
    [
      ...readFileSync(join('native', name), 'utf8').matchAll(
        /(?:\bfail|\bnew (?:Failure|Exception))\("([^"]*)"/g,
      ),
    ].map(([, code]) => code),
  );
  // Fails in both directions: for a code without a text and for a text whose code is no longer
  // reported.
  expect([...new Set(reported)].sort()).toEqual(Object.keys(FAILURES).sort());
});

test.each([
  [{ error: 'unknown-key', of: 'hyper' }, 'Unbekannte Taste: hyper', 'Unknown key: hyper'],
  [{ error: 'number' }, 'os-helper: Zahl erwartet', 'os-helper: a number is expected'],
  [{ error: 'Zugriff verweigert' }, 'Zugriff verweigert', 'Zugriff verweigert'],
  [{ error: 'toString' }, 'toString', 'toString'],
])('the error %o becomes a text', (answer, message, english) =>
  expect(helperFailure('os-helper', answer)).toMatchObject({ message, english }),
);
