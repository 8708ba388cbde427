/*
 * Tests settings files on a real disk, each in a temporary folder of its own. Failures are
 * provoked in three ways: a symbolic link to itself can't be read, a directory at the .new path
 * blocks writing, and mocked fs functions report a full disk or a held file. The tests then check
 * both what get returns and what the file contains, since the two differ until a retry succeeds.
 */
import fs, {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { app } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';
import { z } from 'zod';
import { onReadLate, settingsFile } from './settings-file';

afterEach(() => {
  vi.restoreAllMocks();
  // Named imports of node:fs are copies that don't follow a mock or its removal by themselves.
  // This brings them up to date, so it is needed after each change to fs.
  syncBuiltinESMExports();
});

/**
 * Must run before the first get or set, because a settings file determines its path then and keeps
 * it. A new folder each time also avoids a clash over the owner of a path.
 */
function folder() {
  const path = mkdtempSync(join(tmpdir(), 'settings-'));
  vi.spyOn(app, 'getPath').mockReturnValue(path);
  return path;
}

const keys = { count: z.number().catch(0), name: z.string().catch('none') };

test('only invalid values are replaced by their defaults, and unknown keys survive a write', () => {
  const path = join(folder(), 'config.json');
  writeFileSync(path, '{"count":"many","name":"Mira","later":[1]}');
  const settings = settingsFile('config', keys, 0o600);
  expect([settings.get('count'), settings.get('name')]).toEqual([0, 'Mira']);
  settings.set('count', 2);
  settings.delete('name');
  // The deleted key is held as undefined, which JSON leaves out; the unknown key is carried along.
  expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ count: 2, later: [1] });
  expect(statSync(path).mode & 0o777).toBe(0o600);
  expect(existsSync(`${path}.new`)).toBe(false);
});

test('a broken file is set aside, not overwritten', () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const path = join(folder(), 'config.json');
  writeFileSync(path, '{"count": 4');
  const settings = settingsFile('config', keys);
  settings.set('name', 'Jonas');
  expect(readFileSync(`${path}.broken`, 'utf8')).toBe('{"count": 4');
  // The file was moved away, so the settings start empty and the default applies.
  expect(settings.get('count')).toBe(0);
});

test('a file that can’t be read at first loses nothing, except values that were deleted in the meantime', () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const path = join(folder(), 'config.json');
  // Like a locked file, a symbolic link to itself exists but can't be read.
  symlinkSync(path, path);
  const settings = settingsFile('config', keys);
  // Blocks while reading is retried, up to 50 times with 40 ms between, so about 2 seconds. That
  // allowance is shared by all files, and later tests with a locked file find it used up.
  settings.set('count', 2);
  expect([settings.get('name'), settings.get('count')]).toEqual(['none', 2]);
  rmSync(path);
  writeFileSync(path, '{"name":"secret","count":1}');
  // The file is read now and the pending change is applied on top: the count of 2 wins over the
  // stored 1.
  expect([settings.get('name'), settings.get('count')]).toEqual(['secret', 2]);
  settings.set('count', 3);
  expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ name: 'secret', count: 3 });

  const other = join(folder(), 'config.json');
  symlinkSync(other, other);
  const locked = settingsFile('config', keys);
  locked.set('count', 4);
  // The delete can't rewrite an unreadable file, so it removes the link. The path then counts as
  // an empty file, to which both pending changes are applied.
  locked.delete('name');
  expect(JSON.parse(readFileSync(other, 'utf8'))).toEqual({ count: 4 });
});

test('if nothing can be written, values still change, and a sign-out deletes the file', () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const path = join(folder(), 'config.json');
  writeFileSync(path, '{"name":"secret","count":1}');
  mkdirSync(`${path}.new`);
  const settings = settingsFile('config', keys);
  settings.set('count', 2);
  expect([settings.get('count'), readFileSync(path, 'utf8')]).toEqual([2, '{"name":"secret","count":1}']);
  settings.delete('name');
  // Rewriting still fails, so the whole file is removed: losing the count is accepted to keep the
  // deleted name from coming back.
  expect(existsSync(path)).toBe(false);
  rmSync(`${path}.new`, { recursive: true });
  settings.set('count', 3);
  expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ count: 3 });
});

test.each(['by itself', 'at quit'])(
  'a change that couldn’t be written is written later: %s',
  async (when) => {
    vi.spyOn(console, 'warn').mockReturnValue();
    const path = join(folder(), 'config.json');
    writeFileSync(path, '{"count":1}');
    mkdirSync(`${path}.new`);
    settingsFile('config', keys).set('count', 2);
    rmSync(`${path}.new`, { recursive: true });
    // A failed write registers for quit, and emit calls listeners synchronously, so the file can
    // be checked right after.
    if (when === 'at quit') app.emit('quit');
    else await vi.waitFor(() => expect(readFileSync(path, 'utf8')).toContain('2'));
    expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ count: 2 });
  },
);

test('changes are saved within the existing file while the disk is full', () => {
  const path = join(folder(), 'config.json');
  writeFileSync(path, JSON.stringify({ count: 1, name: 'a longer name' }, null, 2));
  vi.spyOn(fs, 'writeFileSync').mockImplementation(() => {
    throw Object.assign(new Error('no space left on device'), { code: 'ENOSPC' });
  });
  syncBuiltinESMExports();
  const settings = settingsFile('config', keys);
  settings.set('name', 'short');
  // The new text has 36 bytes and the old one 43, so 7 spaces fill the rest, which JSON ignores.
  expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ count: 1, name: 'short' });
  settings.set('count', 1000);
  settings.set('name', 'the longest name of all');
  // Longer than before, but still within the one block of 4096 bytes that the file occupies.
  expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ count: 1000, name: 'the longest name of all' });
});

test('a change that depends on the stored value is applied again once the file can be read', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const path = join(folder(), 'config.json');
  symlinkSync(path, path);
  const settings = settingsFile('config', keys);
  settings.set('name', (name) => (name === 'none' ? 'new' : name));
  settings.set('count', (count) => count + 1);
  // Results for now, based on the defaults 'none' and 0. They aren't cached while the file is
  // unread.
  expect([settings.get('name'), settings.get('count')]).toEqual(['new', 1]);
  rmSync(path);
  writeFileSync(path, '{"name":"stored","count":5}');
  // Once the file can be read, the listeners are notified: they may have used the defaults until then.
  await new Promise<void>(onReadLate);
  // Both functions ran again on the stored values: 'stored' is left alone, and 5 becomes 6.
  expect([settings.get('name'), settings.get('count')]).toEqual(['stored', 6]);
});

test('a second owner of the same file is refused', () => {
  folder();
  settingsFile('config', keys).get('count');
  // The path is claimed on first use, so it is set that throws, not the creation of the second
  // object.
  expect(() => settingsFile('config', { other: z.unknown() }).set('other', 1)).toThrow('owner');
});

test('the new file is flushed to disk before it replaces the old one', () => {
  const path = join(folder(), 'config.json');
  writeFileSync(path, '{"count":1}');
  const whenSynced: unknown[] = [];
  // Kept from before the spy, so that the mock can still call the real function.
  const sync = fs.fsyncSync;
  vi.spyOn(fs, 'fsyncSync').mockImplementation((file) => {
    sync(file);
    // Records both files at the moment of the flush: the old one must be untouched and the new one
    // complete.
    whenSynced.push([readFileSync(path, 'utf8'), JSON.parse(readFileSync(`${path}.new`, 'utf8'))]);
  });
  syncBuiltinESMExports();
  settingsFile('config', keys).set('count', 2);
  expect(whenSynced).toEqual([['{"count":1}', { count: 2 }]]);
});

test.each(['written', 'read'])(
  'a sign-out takes effect while the file can’t be %s, and is written to disk afterwards',
  async (what) => {
    vi.spyOn(console, 'warn').mockReturnValue();
    const path = join(folder(), 'config.json');
    const stored = '{"name":"secret","count":1}';
    if (what === 'read') symlinkSync(path, path);
    else writeFileSync(path, stored);
    const settings = settingsFile('config', keys);
    // Where the file is readable, this caches 'secret', so the test also shows that a delete
    // empties the cache.
    settings.get('name');
    mkdirSync(`${path}.new`);
    // Removing the file is the fallback when it can't be rewritten. With that blocked too, the
    // sign-out exists only in memory.
    vi.spyOn(fs, 'rmSync').mockImplementation(() => {
      throw Object.assign(new Error('held'), { code: 'EBUSY' });
    });
    syncBuiltinESMExports();
    settings.delete('name');
    expect(settings.get('name')).toBe('none');

    // Comes first because the test's own rmSync calls below would fail as well. No retry can run
    // in between, as nothing is awaited until the poll.
    vi.mocked(fs.rmSync).mockRestore();
    syncBuiltinESMExports();
    if (what === 'read') {
      rmSync(path);
      writeFileSync(path, stored);
    }
    rmSync(`${path}.new`, { recursive: true });
    await expect.poll(() => JSON.parse(readFileSync(path, 'utf8'))).toEqual({ count: 1 });
    expect(settings.get('name')).toBe('none');
  },
);
