/*
 * Runs the file tools on real files in a temporary folder, so links, pipes and sizes behave as the
 * system makes them. The tools take a requested path and the target that was approved; most tests
 * pass the same path for both, and the one about changed targets passes two. A full disk and the
 * upload service are simulated by replacing methods, which are restored or cleared where later
 * checks depend on it.
 */
import { execFileSync } from 'node:child_process';
import {
  existsSync,
  mkdirSync,
  readFileSync,
  realpathSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { type FileHandle, open } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { net } from 'electron';
import { expect, test, vi } from 'vitest';
import type { Dependencies } from '../setup';
import { provideDependencies } from '../testing/dependencies';
import { deleteFile, listFiles, readFile, writeFile } from './files';
import { uploadFile } from './upload';

provideDependencies({
  host: { apiUrl: 'https://service.test/api', getToken: () => 'secret' } as Dependencies['host'],
  safeUploadPath: (path) => (String(path).startsWith('/bolm/os/uploads/') ? String(path) : null),
});
/**
 * The tools return resolved paths. If the temporary folder were reached through a link, comparing
 * with its unresolved path would fail.
 */
const folder = realpathSync(process.env.BOLM_STANDIN_HOME ?? tmpdir());
const MIB = 1024 * 1024;

/**
 * Without content, a file contains its own name, which makes it easy to see whether it was
 * changed.
 */
function file(name: string, content: string | Buffer = name): string {
  const path = join(folder, name);
  writeFileSync(path, content);
  return path;
}

test('only the start of a large file is read, and the result is marked as truncated', async () => {
  const large = file('large', 'x'.repeat(3 * MIB));
  const read = await readFile(large, large);
  expect(read).toMatchObject({ path: large, truncated: true });
  expect(read.content).toHaveLength(2 * MIB);
  // Exactly 2 MiB is still read whole, without the mark.
  const fits = file('fits', 'x'.repeat(2 * MIB));
  expect(await readFile(fits, fits)).not.toHaveProperty('truncated');
});

test('nothing is read, written or deleted if the target has changed since it was approved', async () => {
  const [shown, other] = [file('shown'), file('other')];
  const link = join(folder, 'link');
  // The link leads to `other` while `shown` was approved, so the tools must stop before they touch
  // either.
  symlinkSync(other, link);
  await expect(readFile(link, shown)).rejects.toThrow(`(${shown} → ${other}) -- nichts getan.`);
  await expect(writeFile(link, 'new', shown)).rejects.toThrow('nichts getan');
  await expect(deleteFile(link, shown)).rejects.toThrow('nichts getan');
  expect(readFileSync(other, 'utf8')).toBe('other');
});

test('a pipe or a folder is rejected without waiting for it', async () => {
  const pipe = join(folder, 'pipe');
  // Node has no function for creating a pipe. Nobody opens its other end, so a plain open for
  // reading would wait forever.
  execFileSync('mkfifo', [pipe]);
  await expect(readFile(pipe, pipe)).rejects.toThrow('ist keine Datei.');
  await expect(writeFile(pipe, 'x', pipe)).rejects.toThrow();
  await expect(readFile(folder, folder)).rejects.toThrow('ist ein Ordner -- os_list_files benutzen.');
});

test('writing creates folders, replaces the whole content and returns the number of bytes', async () => {
  const path = join(folder, 'new/deep/note.txt');
  await writeFile(path, 'a long first version', path);
  // The ü takes two bytes in UTF-8, so four characters make 5 bytes. The first version had 20, and
  // the rest must be cut off.
  expect(await writeFile(path, 'grün', path)).toEqual({ path, bytes: 5 });
  expect(readFileSync(path, 'utf8')).toBe('grün');
  expect(statSync(path).mode & 0o777).toBe(0o644);
  await expect(writeFile(path, 5, path)).rejects.toThrow('content fehlt');
});

// The number says how many writes succeed before one fails. The new text has 35 bytes and the old
// one 12, so the first write appends bytes 12 to 34 and the second overwrites the start.
test.each([
  ['for what makes it longer', 0],
  ['even to replace what stands there', 1],
])('the old text stays intact on a disk without room %s', async (_what, writes) => {
  const path = file('kept', 'the old text');
  // `FileHandle` is exported as a type only, so its methods are reached through the prototype of
  // an open handle.
  const handle = await open(path);
  const methods: Record<'write' | 'writeFile', (...given: unknown[]) => Promise<unknown>> =
    Object.getPrototypeOf(handle);
  await handle.close();
  const { write } = methods;
  const full = new Error('ENOSPC: no space left on device');
  let left = writes;
  vi.spyOn(methods, 'writeFile').mockRejectedValue(full);
  vi.spyOn(methods, 'write').mockImplementation(async function (this: FileHandle, ...given) {
    // After the failing call `left` is negative, so the writes that restore the old text go
    // through.
    if (left-- !== 0) return write.apply(this, given);
    // Leave part of a write on the disk at the requested position before failing, so that the old
    // text really has to be restored.
    await write.call(this, 'half', given[3]);
    throw full;
  });
  await expect(writeFile(path, 'a new text, longer than the old one', path)).rejects.toThrow('ENOSPC');
  // Otherwise the second case would take the first one's mock for the real `write`.
  vi.restoreAllMocks();
  expect(readFileSync(path, 'utf8')).toBe('the old text');
});

test('a deleted file is moved to the trash', async () => {
  const path = file('old');
  expect(await deleteFile(path, path)).toEqual({ path, trashed: true });
  expect(existsSync(path)).toBe(false);
  await expect(deleteFile(path, path)).rejects.toThrow('ENOENT');
});

test('listing a folder returns at most 500 entries, including links', async () => {
  const many = join(folder, 'many');
  mkdirSync(many);
  symlinkSync(join(folder, 'nowhere'), join(many, 'dangling'));
  symlinkSync(folder, join(many, 'up'));
  const { entries } = await listFiles(many, many);
  const named = Object.fromEntries(entries.map((entry) => [entry.name, entry]));
  // `stat` follows links and fails on this one, so the entry gets placeholder values instead of
  // failing the whole list.
  expect(named.dangling).toMatchObject({ type: 'file', size: 0, modified: null });
  expect(named.up).toMatchObject({ type: 'symlink', modified: expect.stringMatching(/^\d{4}-/) });
  // With the two links this makes 750 entries. `total` counts them all, although 500 are returned.
  for (let n = 0; n < 748; n++) file(`many/${n}`);
  const listed = await listFiles(many, many);
  expect(listed).toMatchObject({ truncated: true, total: 750 });
  expect(listed.entries).toHaveLength(500);
});

test('an upload goes only to the service, and a file that is too large or empty is rejected', async () => {
  const fetch = vi.spyOn(net, 'fetch').mockResolvedValue(new Response('{}'));
  const path = file('ä b.txt', 'abc');
  const upload_url = '/bolm/os/uploads/os_1';
  const upload = (args: object) => uploadFile({ path, upload_url, ...args }, path);
  expect(await upload({})).toEqual({ path, name: 'ä b.txt', bytes: 3 });
  expect(fetch).toHaveBeenCalledWith(
    'https://service.test/api/bolm/os/uploads/os_1?name=%C3%A4%20b.txt',
    expect.objectContaining({ redirect: 'error', body: new Uint8Array([97, 98, 99]) }),
  );

  fetch.mockResolvedValue(new Response('no', { status: 413 }));
  await expect(upload({})).rejects.toThrow('Hochladen fehlgeschlagen: HTTP 413');
  // From here on, each upload must be rejected before anything is sent, which the last line
  // checks.
  fetch.mockClear();
  await expect(upload({ upload_url: 'https://elsewhere.test' })).rejects.toThrow('keine Upload-Adresse');
  writeFileSync(path, Buffer.alloc(2 * MIB));
  await expect(upload({ max_bytes: MIB })).rejects.toThrow('größer als 1 MB');
  writeFileSync(path, '');
  await expect(upload({})).rejects.toThrow('ist leer');
  expect(fetch).not.toHaveBeenCalled();
});
