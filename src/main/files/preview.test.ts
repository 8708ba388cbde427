/*
 * Runs previews against a real cache in a temporary folder, while the network, the PDF window and
 * the system's preview are mocks. A test builds its own host on a fresh folder, sends requests
 * through `previewAttachment` and then checks the answer, the calls of the mocks and the files
 * left on disk.
 */
import { mkdtemp, readdir, rm, stat, utimes } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { previewAttachment } from './preview-attachment';
import { openPreviewCache } from './preview-cache';

const apiBase = 'https://api.example.com';
/**
 * The id occurs in the address too, because a request is refused if the two differ.
 */
const request = (name: string, mime: string | null = null) => ({
  id: 'a1',
  url: `${apiBase}/bolm/attachments/a1/content`,
  name,
  mime,
});
let folder: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'preview-'));
});
afterEach(() => rm(folder, { recursive: true, force: true }));

function host(body: string | Uint8Array<ArrayBuffer>, platform = 'win32') {
  // Creates a new response for each call, because a body can be read only once.
  const fetch = vi.fn(async () => new Response(body));
  const openPdf = vi.fn();
  const quickLook = vi.fn(() => true);
  const cache = openPreviewCache(folder, fetch);
  return { platform, apiBase, cache, fetch, openPdf, quickLook };
}

it('opens only real PDFs, under a name that ends with .pdf', async () => {
  // The mark starts at the third byte, after the line break. It still counts, because the first
  // 1024 bytes are searched.
  const real = host('\r\n%PDF-1.7 …');
  expect(await previewAttachment(request('scan.html', 'application/pdf'), real)).toEqual({
    ok: true,
    mode: 'pdf',
  });
  expect(real.openPdf).toHaveBeenCalledWith(join(folder, 'a1/scan.html.pdf'), 'scan.html');
  const fake = host('<script>alert(1)</script>');
  expect(await previewAttachment(request('fake.pdf'), fake)).toEqual({ ok: false, mode: 'download' });
  expect(fake.openPdf).not.toHaveBeenCalled();
});

it('cuts a text that is too long at the limit', async () => {
  // The file has 3 + 2 + 600,000 bytes. Of the 524,288 that are read, 524,283 are an `x`, which
  // with the umlaut makes 524,284 characters.
  const answer = await previewAttachment(request('a.log'), host(`\ufeffä${'x'.repeat(600_000)}`));
  expect(answer).toMatchObject({ ok: true, mode: 'text', truncated: true });
  // The byte order mark takes three bytes but is no character, the umlaut takes two bytes and is one.
  expect(answer.text).toHaveLength(524_288 - 4);
});

/**
 * `latin1` turns each of these characters into the one byte of its code. `\x80` becomes 0x80, the
 * euro sign in Windows-1252.
 */
const windows = (text: string) => Uint8Array.from(Buffer.from(text, 'latin1'));
it.each([
  ['UTF-8', Buffer.from('Größe: 5 €'), 'Größe: 5 €'],
  ['UTF-8 with a damaged sign', Buffer.from([...Buffer.from('Größe, Öl '), 0xff]), 'Größe, Öl \ufffd'],
  ['UTF-8 whose only umlaut was lost before', Buffer.from('M\ufffdller'), 'M\ufffdller'],
  ['UTF-16', Buffer.from('\ufeffGröße: 5 €', 'utf16le'), 'Größe: 5 €'],
  ['an older Windows program', windows('Gr\xf6\xdfe: 5 \x80'), 'Größe: 5 €'],
])('reads a text in %s', async (_what, bytes, text) => {
  const answer = await previewAttachment(request('a.txt'), host(Uint8Array.from(bytes)));
  expect(answer).toMatchObject({ mode: 'text', text });
});

it('downloads nothing for a foreign address, another id, or an image, which the page shows itself', async () => {
  const spy = host('');
  const refused = { ok: false, error: 'url not allowed' };
  expect(await previewAttachment({ ...request('a.txt'), id: 'a2' }, spy)).toEqual(refused);
  expect(await previewAttachment({ ...request('a.txt'), url: 'https://evil.example/x' }, spy)).toEqual(
    refused,
  );
  expect(await previewAttachment(request('a.png'), spy)).toEqual({ ok: false, mode: 'image' });
  expect(spy.fetch).not.toHaveBeenCalled();
});

it('leaves no partial file of a download that fails', async () => {
  const spy = host('');
  // Fails after the first chunk, so that the error comes while the file is being written and not
  // before.
  const body = async function* () {
    yield new Uint8Array(1000);
    throw new Error('no space left');
  };
  spy.fetch.mockResolvedValue(new Response(body() as never));
  expect(await previewAttachment(request('a.txt'), spy)).toMatchObject({ ok: false });
  // The folder of the attachment stays, because it is created before the file is written.
  expect(await readdir(join(folder, 'a1'))).toEqual([]);
});

it('discards a download that finishes after the cache was emptied', async () => {
  const spy = host('');
  let answer = (_response: Response) => {};
  // Holds the response back, so that the cache is emptied after the download has noted the number
  // of removals and before it compares it.
  spy.fetch.mockReturnValue(new Promise((done) => (answer = done)));
  const asked = previewAttachment(request('a.txt'), spy);
  await vi.waitFor(() => expect(spy.fetch).toHaveBeenCalled());
  spy.cache.removeSync();
  answer(new Response('secret'));
  expect(await asked).toMatchObject({ ok: false });
  // The late download creates the cache folder again in order to write its file, then deletes the
  // attachment's folder and reports a failure.
  expect(await readdir(folder)).toEqual([]);
});

it('shares a running download, keeps the file for a day and then deletes it', async () => {
  const mac = host('hello', 'darwin');
  await Promise.all([previewAttachment(request('a.txt'), mac), previewAttachment(request('a.txt'), mac)]);
  await previewAttachment(request('a.txt'), mac);
  expect(mac.fetch).toHaveBeenCalledTimes(1);
  const file = join(folder, 'a1/a.txt');
  expect((await stat(file)).mode & 0o777).toBe(0o600);
  // 25 hours is just past the day for which a file is kept.
  const yesterday = new Date(Date.now() - 25 * 60 * 60 * 1000);
  await utimes(file, yesterday, yesterday);
  await previewAttachment(request('a.txt'), mac);
  expect(mac.fetch).toHaveBeenCalledTimes(2);
  await mac.cache.sweep();
  expect(await stat(file)).toBeTruthy();
  // A sweep goes by the time of the attachment's folder, not of the file in it. The folder is
  // still new from the second download, so the sweep before this kept it.
  await utimes(join(folder, 'a1'), yesterday, yesterday);
  await mac.cache.sweep();
  await expect(stat(file)).rejects.toThrow();
});
