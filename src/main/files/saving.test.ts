/*
 * Checks the way of a file from a response to the disk: it is read as a stream, written under a
 * free or chosen name and recorded, so that a later request finds the copy instead of downloading
 * it again. Files are really written, into a temporary folder that each test gets anew, while
 * responses, dialogs and the file manager are replaced. Many tests list that folder at the end,
 * because a failed write must leave nothing behind.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { SavedDownload } from '@shared/bolm-bridge';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openAttachmentSaves, saveKey } from './attachment-saves';
import { createDownloadService } from './download-service';
import { fetchFile } from './fetch-file';
import { revealAttachment } from './reveal-attachment';
import { type SaveHost, saveAttachment } from './save-attachment';
import { removeUnfinished, replaceFile, writeUnique } from './write-file';

const API = 'https://api.example.com';
const address = `${API}/bolm/attachments/a1/content`;
const bytes = (text: string) => new TextEncoder().encode(text);
let folder: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'saving-'));
});
afterEach(() => rm(folder, { recursive: true }));

describe('writing', () => {
  it('takes the next free name and never writes through a link', async () => {
    await writeFile(join(folder, 'data.tar.gz'), 'old');
    // The link leads to a file that doesn't exist. A check that follows links would take the name
    // for free, and writing would then create `nowhere`.
    await symlink(join(folder, 'nowhere'), join(folder, 'data (1).tar.gz'));
    await mkdir(join(folder, 'data (2).tar.gz'));
    const path = await writeUnique(folder, 'data.tar.gz', bytes('new'));
    // The number goes before the whole `.tar.gz`. The file, the link and the folder each count as
    // taken, which leaves 3.
    expect(path).toBe(join(folder, 'data (3).tar.gz'));
    expect(await readFile(join(folder, 'data.tar.gz'), 'utf8')).toBe('old');
    expect(await readdir(folder)).not.toContain('nowhere');
  });

  it('fails when all numbered names are taken', async () => {
    // Takes the plain name and the numbers 1 to 500. `a (501).txt` is free, but the search has to
    // give up before it.
    const names = ['a.txt', ...Array.from({ length: 500 }, (_, n) => `a (${n + 1}).txt`)];
    await Promise.all(names.map((name) => writeFile(join(folder, name), '')));
    await expect(writeUnique(folder, 'a.txt', bytes('x'))).rejects.toThrow('no free file name');
  });

  it('leaves no partial file and keeps the old one when writing fails', async () => {
    // A number is neither bytes nor a stream, so writing it fails. The cast only gets it past the
    // type check.
    const broken = 42 as unknown as Uint8Array;
    await writeFile(join(folder, 'old.txt'), 'old');
    await expect(writeUnique(folder, 'new.txt', broken)).rejects.toThrow();
    await expect(replaceFile(join(folder, 'old.txt'), broken)).rejects.toThrow();
    expect(await readdir(folder)).toEqual(['old.txt']);
    expect(await readFile(join(folder, 'old.txt'), 'utf8')).toBe('old');
  });

  it.each([
    ['ends', async () => removeUnfinished()],
    [
      'crashes',
      async () => {
        // A newly imported module knows nothing of the running write, like a process started after
        // a crash. It can find the partial file only by what is on the disk.
        vi.resetModules();
        await (await import('./write-file')).removeLeftovers();
      },
    ],
  ])('leaves no partial file when the application %s during a download', async (_how, endAndStart) => {
    let end = () => {};
    // Sends one chunk and then stays open until `end` is called, so that the download is stuck
    // halfway.
    const slow = new ReadableStream<Uint8Array>({
      start(stream) {
        stream.enqueue(bytes('half'));
        end = () => stream.close();
      },
    });
    const saving = writeUnique(folder, 'a.txt', slow);
    // Waits until the partial file exists. Otherwise the cleanup could run before there is
    // anything to delete.
    await vi.waitFor(async () => expect(await readdir(folder)).toHaveLength(1));
    await endAndStart();
    expect(await readdir(folder)).toEqual([]);
    end();
    // The stream ends normally, but its file is gone by now. The write must fail instead of
    // returning a path at which nothing is stored.
    await expect(saving).rejects.toThrow();
  });
});

it('stops reading a response that exceeds the size limit', async () => {
  let sent = 0;
  const endless = new ReadableStream<Uint8Array>({
    // Runs when the reader wants more, so `sent` shows how far the response was read. The sixth
    // chunk makes 6000 bytes, which exceeds 5000; the bound of 10,000 leaves room for chunks that
    // were fetched ahead.
    pull: (stream) => {
      sent += 1000;
      stream.enqueue(new Uint8Array(1000));
    },
  });
  const body = await fetchFile(async () => new Response(endless), address, { maxBytes: 5000 });
  await expect(writeUnique(folder, 'a.txt', body)).rejects.toThrow('too large');
  expect(await readdir(folder)).toEqual([]);
  expect(sent).toBeLessThan(10_000);
});

it('aborts a download after a minute without data, but not a slow one', async () => {
  // Replaces only `setTimeout`, on which the time limit depends. The streams go on working as
  // usual.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  let come = () => {};
  const body = await fetchFile(async (_address, { signal } = {}) => {
    const stream = new ReadableStream<Uint8Array>({
      start(sent) {
        come = () => sent.enqueue(new Uint8Array(10));
        // Fails with another message than the expected `timeout`, which proves that `fetchFile`
        // reports the reason of the abort and not the error of the stream.
        signal?.addEventListener('abort', () => sent.error(new Error('aborted')));
      },
    });
    return new Response(stream);
  }, address);
  const chunks = body[Symbol.asyncIterator]();
  // Three waits of 50 seconds make 150 in all, well over the limit of 60. The download survives,
  // because each chunk starts the time anew.
  for (let n = 0; n < 3; n++) {
    const chunk = chunks.next();
    await vi.advanceTimersByTimeAsync(50_000);
    come();
    await chunk;
  }
  // The expectation is attached before the clock moves, so that the rejection has a handler when
  // it occurs.
  const silence = expect(chunks.next()).rejects.toThrow('timeout');
  await vi.advanceTimersByTimeAsync(60_000);
  await silence;
  vi.useRealTimers();
});

describe('files from agents', () => {
  const messageId = '0123abcd-4567';
  const request = { messageId, url: address, name: 'plan.txt', agentId: 'a', agentName: 'Ada' };

  function service(answer: () => Response = () => new Response('hello')) {
    // Records live in memory, so each service starts without any, even if the folder already
    // contains files.
    let records: Record<string, SavedDownload> = {};
    const audit = vi.fn();
    const announce = vi.fn();
    const fetch = vi.fn(async () => answer());
    const askWhere = vi.fn(async () => join(folder, 'chosen.txt'));
    const downloads = createDownloadService({
      apiBase: API,
      fetch,
      downloadsFolder: () => folder,
      records: {
        read: () => records,
        change: (next) => {
          records = next(records);
        },
      },
      person: () => 'mira',
      audit,
      mark: async () => undefined,
      announce,
      askWhere,
    });
    return { downloads, audit, announce, fetch, askWhere };
  }

  it('saves the file of a message once, and again only after it was deleted', async () => {
    const { downloads, audit, announce, fetch } = service();
    const path = join(folder, 'plan.txt');
    // The first call downloads the file. The second finds the record and the file, so it answers
    // with `already` and adds no fetch, announcement or audit entry.
    expect(await downloads.save(request, 'user')).toEqual({ saved: true, path });
    expect(await downloads.save(request, 'user')).toEqual({ saved: true, path, already: true });
    expect(fetch).toHaveBeenCalledTimes(1);
    expect(announce.mock.calls).toEqual([[{ messageId, path }]]);
    expect(audit.mock.calls).toMatchObject([
      [{ approved: true, approvalMethod: 'user', args: { name: 'plan.txt', path, bytes: 5 } }],
    ]);
    // Ids without a saved file are left out of the answer, and a malformed one such as `../x`
    // causes no error.
    expect(Object.keys(await downloads.lookup([messageId, 'ffffffff', '../x']))).toEqual([messageId]);
    await rm(path);
    // The record alone isn't enough: once the file is deleted, the lookup omits it and the next
    // save downloads it again, without `already`.
    expect(await downloads.lookup([messageId])).toEqual({});
    expect(await downloads.save(request, 'user')).toEqual({ saved: true, path });
  });

  it('saves a file once if it is offered again during the download', async () => {
    const { downloads, audit, fetch } = service();
    const path = join(folder, 'plan.txt');
    // Both calls start before either has finished. The second must wait for the first and return
    // its path, or there would also be a `plan (1).txt`.
    const both = [downloads.save(request, 'auto'), downloads.save(request, 'user')];
    expect(await Promise.all(both)).toEqual([
      { saved: true, path },
      { saved: true, path, already: true },
    ]);
    expect([fetch, audit].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
    expect(await readdir(folder)).toEqual(['plan.txt']);
  });

  it.each([
    ['another host', { url: address.replace(API, 'https://evil.example') }, 'url not allowed'],
    ['a refusal', { url: address }, 'HTTP 403'],
  ])('reports and logs the failure for %s', async (_, change, error) => {
    // The server would answer 403 in both cases, so `url not allowed` can only come from the check
    // of the address.
    const { downloads, audit } = service(() => new Response('no', { status: 403 }));
    expect(await downloads.save({ ...request, ...change }, 'auto')).toEqual({ saved: false, error });
    expect(audit.mock.calls).toMatchObject([[{ approved: false, approvalMethod: 'auto', error }]]);
    expect(await readdir(folder)).toEqual([]);
  });

  it('opens no save dialog when the address is not allowed', async () => {
    const { downloads, askWhere } = service();
    const answer = await downloads.saveAs({ ...request, url: 'https://evil.example/x' });
    expect(answer).toEqual({ saved: false, error: 'url not allowed' });
    expect(askWhere).not.toHaveBeenCalled();
  });

  it('replaces the file chosen in the dialog only after the download succeeded', async () => {
    await writeFile(join(folder, 'chosen.txt'), 'old');
    const failing = service(() => new Response('no', { status: 500 }));
    expect(await failing.downloads.saveAs(request)).toEqual({ saved: false, error: 'HTTP 500' });
    expect(await readFile(join(folder, 'chosen.txt'), 'utf8')).toBe('old');
    // A failed `saveAs` isn't logged, unlike a failed `save`.
    expect(failing.audit).not.toHaveBeenCalled();
    const { downloads } = service();
    expect(await downloads.saveAs(request)).toMatchObject({ saved: true });
    expect(await readdir(folder)).toEqual(['chosen.txt']);
    expect(await readFile(join(folder, 'chosen.txt'), 'utf8')).toBe('hello');
    // Another message replaces the file, so the first message has no saved file any more.
    const other = 'ffffffff';
    // The dialog returns the same path again, so two messages now claim one file, and only the
    // later one may keep it.
    await downloads.saveAs({ ...request, messageId: other });
    expect(Object.keys(await downloads.lookup([messageId, other]))).toEqual([other]);
  });
});

describe('attachments that were saved', () => {
  // `dl=1` is dropped wherever it stands, and the rest stays a valid query. `dl=10` must remain,
  // so cutting out the bare text `dl=1` would be wrong.
  it.each([
    ['c?dl=1', 'c'],
    ['c?dl=1&v=2', 'c?v=2'],
    ['c?v=2&dl=1', 'c?v=2'],
    ['c?v=2&dl=1&w=3', 'c?v=2&w=3'],
    ['c?dl=10', 'c?dl=10'],
  ])('have the same key for viewing and for downloading: %s → %s', (given, key) =>
    expect(saveKey(given)).toBe(key),
  );

  it('are shown in their folder, and downloaded again after the saved copy was deleted', async () => {
    const file = join(folder, 'saves.json');
    const show = vi.fn();
    const fetch = vi.fn(async () => new Response('hello'));
    const mark = vi.fn(async () => undefined);
    const host = { apiBase: API, fetch, downloadsFolder: () => folder, mark, show };
    const chosen = join(folder, 'chosen.txt');
    const save: SaveHost = {
      ...host,
      platform: 'linux',
      saves: openAttachmentSaves(file),
      askWhere: async () => chosen,
      previewFolder: () => folder,
      share: async () => undefined,
    };
    expect(await saveAttachment({ url: address, name: 'a.txt' }, save)).toEqual({
      saved: true,
      path: chosen,
    });

    // Reads the stored paths of saved attachments again, as after a restart.
    const saves = openAttachmentSaves(file);
    // The address has `?dl=1`, unlike the one that was saved, but has the same key and so finds
    // the chosen file. The folder in the name is dropped later, when a new copy is saved.
    const asked = { url: `${address}?dl=1`, name: 'dir/a.txt' };
    expect(await revealAttachment(asked, { ...host, saves })).toEqual({
      ok: true,
      path: chosen,
      saved: false,
    });
    await rm(chosen);
    // Occupies the plain name, so that the new copy has to become `a (1).txt`.
    await writeFile(join(folder, 'a.txt'), 'taken');
    const fresh = join(folder, 'a (1).txt');
    // A second click during the download returns the same copy.
    const both = [1, 2].map(() => revealAttachment(asked, { ...host, saves }));
    for (const answer of await Promise.all(both))
      expect(answer).toEqual({ ok: true, path: fresh, saved: true });
    expect(show.mock.calls).toEqual([[chosen], [fresh]]);
    // One fetch is from saving and one from the two clicks together. The first reveal needed none,
    // because the chosen file still existed.
    expect(fetch).toHaveBeenCalledTimes(2);
    // Both files are marked as downloaded from the internet.
    expect(mark.mock.calls).toEqual([[chosen], [fresh]]);
  });

  it('lose their record when another attachment replaces the file', () => {
    const saves = openAttachmentSaves(join(folder, 'saves.json'));
    for (const name of ['one', 'two']) saves.remember(name, '/home/plan.txt');
    // A path belongs to the attachment that was saved there last. `find` is passed on its own
    // here, so it has to work without `this`.
    expect(['one', 'two'].map(saves.find)).toEqual([undefined, '/home/plan.txt']);
  });

  // A name with nothing usable becomes `datei`. U+202E reverses the text after it, so that
  // `agpj.exe` would be displayed as `aexe.jpg`. Windows reserves `CON` for a device and doesn't
  // keep a dot or space at the end of a name.
  it.each([
    ['..', 'datei'],
    ['a\u202egpj.exe', 'agpj.exe'],
    ['CON', '_CON'],
    ['plan. ', 'plan'],
  ])('get a safe name in the dialog and on disk: %j → %j', async (name, safe) => {
    const saves = openAttachmentSaves(join(folder, 'saves.json'));
    const fetch = async () => new Response('hello');
    const mark = async () => undefined;
    const host = { apiBase: API, fetch, saves, downloadsFolder: () => folder, mark, show: () => undefined };
    // Cancels the dialog, so that the first call writes nothing and the name is still free when
    // the second one saves its copy.
    const askWhere = vi.fn(async () => null);
    const share = async () => undefined;
    const save: SaveHost = { ...host, platform: 'linux', askWhere, previewFolder: () => folder, share };
    await saveAttachment({ url: address, name }, save);
    expect(askWhere).toHaveBeenCalledWith(join(folder, safe));
    expect(await revealAttachment({ url: address, name }, host)).toMatchObject({ path: join(folder, safe) });
  });
});
