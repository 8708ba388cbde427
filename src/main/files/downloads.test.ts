/*
 * Checks against a real settings file that forgetting downloads removes the current person's
 * records and leaves those of others.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { provideDependencies } from 'computer-use/testing/dependencies';
import { app } from 'electron';
import { expect, test } from 'vitest';
import { forgetDownloads } from './downloads';

test('deleting an account keeps the download records of other people', () => {
  const folder = app.getPath('userData');
  const file = join(folder, 'downloads.json');
  // The records differ only in `userId`, so nothing else in them can decide which one stays.
  const saved = (userId: string) => ({ path: '/a', at: '', name: 'a', userId });
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, JSON.stringify({ saved: { '0000000a': saved('mira'), '0000000b': saved('tom') } }));
  provideDependencies({ host: { getPerson: () => 'mira' } as never });
  forgetDownloads();
  // Compares the whole file, so the remaining record must also be unchanged.
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual({ saved: { '0000000b': saved('tom') } });
});
