/*
 * Tests the reader with a fake clipboard, first for the paths found in each format and then with
 * real files in a temporary folder. The platform is passed as an argument, so the macOS and
 * Windows cases don't depend on the system that runs them.
 */
import { mkdir, mkdtemp, rm, truncate, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { PASTE_MAX_BYTES } from './clipboard-formats';
import { clipboardFilePaths, readClipboardFiles } from './clipboard-reader';

const raw = (format: string) => `electron application/osclipboard;format="${format}"`;
/**
 * Each argument is one clipboard item, keyed by format. A missing format rejects, which the reader
 * has to tolerate.
 */
const clipboard =
  (...items: Record<string, string | Uint8Array>[]) =>
  async () =>
    items.map((item) => async (format: string) => {
      const content = item[format];
      if (content === undefined) throw new Error('not offered');
      return Buffer.from(content as string);
    });

describe('paths of copied files', () => {
  // Holds a named and a numeric entity, and a relative path that must be dropped.
  const plist =
    '<plist><array><string>/Users/a/R&amp;D &#x2013; b.txt</string><string>relative</string></array></plist>';
  // The first case also offers the plist, whose path must not appear because the address list
  // already gave one. Its comment, web link, foreign host and encoded slash are dropped, and the
  // repeated address counts once. In the older Windows case, the text ends at the zero character,
  // and the extra byte makes the length odd.
  it.each([
    [
      'a list of addresses',
      'darwin',
      {
        'text/uri-list':
          '# two\r\nhttps://a.example/x\r\nfile:///a%20b.txt\r\nfile://host/x\r\nfile:///c%2Fd\r\nfile:///a%20b.txt',
        [raw('NSFilenamesPboardType')]: plist,
      },
      ['/a b.txt'],
    ],
    ['the older macOS format', 'darwin', { [raw('NSFilenamesPboardType')]: plist }, ['/Users/a/R&D – b.txt']],
    [
      'the older Windows format, with rubbish behind its end',
      'win32',
      { [raw('FileNameW')]: Buffer.concat([Buffer.from('C:\\ä.txt\0zz', 'utf16le'), Buffer.from([1])]) },
      ['C:\\ä.txt'],
    ],
    [
      'shares on Windows',
      'win32',
      { 'text/uri-list': 'file://server/share/a.txt' },
      ['\\\\server\\share\\a.txt'],
    ],
  ])('reads %s', async (_, platform, item, paths) => {
    expect(await clipboardFilePaths(clipboard(item as Record<string, string>), platform)).toEqual(paths);
  });
});

describe('copied files', () => {
  let folder: string;
  beforeEach(async () => {
    folder = await mkdtemp(join(tmpdir(), 'clipboard-'));
  });
  afterEach(() => rm(folder, { recursive: true }));

  it('reads at most ten and reports those that were skipped, too big or too many', async () => {
    await mkdir(join(folder, 'folder'));
    await writeFile(join(folder, 'big.zip'), '');
    // Extends the empty file to one byte over the limit without writing 20 MB of content.
    await truncate(join(folder, 'big.zip'), PASTE_MAX_BYTES + 1);
    await writeFile(join(folder, 'a.PNG'), 'png');
    // These are 12 names, so `more` is 2. Of the first ten, the folder, the missing `gone.txt` and
    // the names 1 to 6, which don't exist either, make 8 skipped.
    const names = ['folder', 'big.zip', 'a.PNG', 'gone.txt', ...'12345678'];
    const list = names.map((name) => pathToFileURL(join(folder, name)).href).join('\n');
    expect(await readClipboardFiles(clipboard({ 'text/uri-list': list }), 'linux')).toEqual({
      files: [{ name: 'a.PNG', mime: 'image/png', data: Buffer.from('png') }],
      skipped: 8,
      tooBig: ['big.zip'],
      more: 2,
    });
  });
});
