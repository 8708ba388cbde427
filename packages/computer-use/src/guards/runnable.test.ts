/*
 * Checks `mayRunLater` mostly on paths alone, and on real files in a temporary folder where the
 * answer depends on mode bits or link count. The tests share one spied `node:fs`, so a result
 * queued for `statSync` must not outlast its test.
 */
import { chmodSync, linkSync, mkdtempSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { mayRunLater } from './runnable';

// With `spy`, the real functions still run, so files are really created while one test can replace
// a `statSync` result.
vi.mock('node:fs', { spy: true });

const folder = mkdtempSync(join(process.env.BOLM_STANDIN_HOME ?? tmpdir(), 'runnable-'));
const program = join(folder, 'program.txt');
writeFileSync(program, '');
// The ending `.txt` and the plain text passed below count as harmless, so only these execute bits
// make the answer true.
chmodSync(program, 0o755);

test.each([
  ['/Users/ann/tidy.sh', true],
  ['/Users/ann/tidy', true],
  ['/Users/ann/.zshrc', true],
  ['/Users/ann/.profile.txt', true],
  ['/Users/ann/.config/app/start.json', true],
  ['/Users/ann/Library/LaunchAgents/a.plist', true],
  ['/Users/ann/Library/Application Support/App/plugin.html', true],
  ['/Users/ann/work/package.json', true],
  ['/Users/ann/work/Makefile', true],
  ['C:\\Users\\Ann\\a.txt.cmd', true],
  ['C:\\Users\\Ann\\tidy.bat.', true],
  ['C:\\Users\\Ann\\AppData\\Roaming\\App\\start.json', true],
  [program, true],
  ['/Users/ann/Brief.md', false],
  ['/Users/ann/work/results.json', false],
  ['/Users/ann/Library/Mobile Documents/com~apple~CloudDocs/Liste.csv', false],
  ['C:\\Users\\Ann\\Documents\\Notizen.TXT', false],
  ['C:\\Users\\Ann\\AppData\\Local\\Temp\\page.html', false],
])('%s may run: %s', (path, runs) => expect(mayRunLater(path, 'text')).toBe(runs));

test('a document on a USB stick is no program, although every file there is executable', () => {
  // 0o100777 & 0o111 is nonzero, so the answer would be true if the `/Volumes/` check did not come
  // before `statSync`.
  vi.mocked(statSync).mockReturnValueOnce({ mode: 0o100777 } as ReturnType<typeof statSync>);
  expect(mayRunLater('/Volumes/STICK/Brief.md', 'text')).toBe(false);
  // The queued result was never used; left in place, it would answer the next test's `statSync`
  // call and hide the link count.
  vi.mocked(statSync).mockReset();
});

test('a document with a second hard link may run later', () => {
  const document = join(folder, 'linked.txt');
  writeFileSync(join(folder, 'start'), '');
  // Both names now share one file, so `nlink` is 2 although no execute bit is set.
  linkSync(join(folder, 'start'), document);
  expect(mayRunLater(document, 'text')).toBe(true);
});

test('a text that starts with "#!" may run later, whatever its file name', () =>
  expect(mayRunLater('/Users/ann/notes.txt', '#!/bin/sh')).toBe(true));
