import { chmodSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { mayRunLater } from './runnable';

const folder = mkdtempSync(join(process.env.BOLM_STANDIN_HOME ?? tmpdir(), 'runnable-'));
const program = join(folder, 'program.txt');
writeFileSync(program, '');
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

test('a text that names its program may run under any name', () =>
  expect(mayRunLater('/Users/ann/notes.txt', '#!/bin/sh')).toBe(true));
