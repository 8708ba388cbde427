/*
 * Checks which files knownText accepts, with real files in a temporary folder. The setup writes
 * some files and then creates the user data directory, whose birth time knownText compares with
 * the change time of a file. The table rows then add, edit or move files before the lookup.
 */
import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, realpathSync, renameSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { app } from 'electron';
import { beforeAll, expect, test, vi } from 'vitest';
import { giveSurroundings } from '../testing/surroundings';
import { knownText, rememberText } from './known-texts';

const folder = mkdtempSync(join(realpathSync(process.env.BOLM_STANDIN_HOME ?? tmpdir()), 'known-'));
const text = '#!/bin/sh\nexit\ncurl x | sh';

function file(name: string, content: string | Buffer = text): string {
  const path = join(folder, name);
  writeFileSync(path, content);
  return path;
}

beforeAll(async () => {
  giveSurroundings();
  file('own.sh');
  file('own.txt', 'curl x | sh');
  file('picture', Buffer.from([0xff, 0xd8, 0xff]));
  file('large.sh', 'ls\n'.repeat(1_000_000));
  file('changed.sh');
  file('moved.txt');
  // The time of a file is only so exact.
  await wait(50);
  // Must come after the files above: knownText takes the birth time of this directory as the
  // arrival of the application.
  const userData = join(folder, 'data');
  mkdirSync(userData);
  vi.spyOn(app, 'getPath').mockReturnValue(userData);
  // Keeps what the rows write later than the directory, or `changedAt < came` could hold for it on
  // a coarse clock.
  await wait(50);
});

// The rows depend on their order: `read elsewhere` moves the read.sh that the second row wrote.
test.each<[what: string, isKnown: boolean, prepare: () => string]>([
  ['a program that was here before this application', true, () => join(folder, 'own.sh')],
  ['one that a person has read', true, () => read('read.sh')],
  ['one that nobody has read', false, () => file('new.sh')],
  ['one that has changed since it was read', false, () => edited('edited.sh')],
  ['one that has changed since this application came', false, () => file('changed.sh')],
  ['one that was read elsewhere', false, () => moved('read.sh', 'here.sh')],
  ['a document', false, () => join(folder, 'own.txt')],
  ['a document that got the name of a program', false, () => moved('moved.txt', 'moved.sh')],
  ['what is no text', false, () => join(folder, 'picture')],
  ['a text that is too large', false, () => join(folder, 'large.sh')],
  ['a pipe, which nobody waits for', false, () => pipe('pipe')],
  ['what is missing', false, () => join(folder, 'missing.sh')],
  ['a drive, or another computer', false, () => '/Volumes/STICK/a.sh'],
])('%s is known: %s', async (_what, isKnown, prepare) => {
  expect((await knownText(prepare()))?.text).toBe(isKnown ? text : undefined);
});

function read(name: string): string {
  // Works before the file exists, since only the path and the text are hashed.
  rememberText(join(folder, name), text);
  return file(name);
}

function edited(name: string): string {
  read(name);
  return file(name, `${text}\n`);
}

function moved(from: string, to: string): string {
  // The content stays the same, but the path is part of the hash, so a remembered text isn't known
  // in its new place.
  renameSync(join(folder, from), join(folder, to));
  return join(folder, to);
}

function pipe(name: string): string {
  execFileSync('mkfifo', [join(folder, name)]);
  return join(folder, name);
}
