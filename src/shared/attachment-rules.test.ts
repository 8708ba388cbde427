/*
 * Checks the attachment rules with examples at their limits: names, content addresses, ways of
 * opening and the age of cached files. Expected values are written out, so a change to a limit or
 * a list of types shows up here.
 */
import { describe, expect, it } from 'vitest';
import { attachmentIdFromUrl, cacheFresh, previewKind, safeFileName } from './attachment-rules';

describe('safeFileName', () => {
  // The long names meet two limits, 120 UTF-16 units and 220 bytes. 72 signs of 3 bytes plus
  // ".txt" make exactly 220, as do 54 signs of 4 bytes. An extension of 11 letters is too long to
  // be kept, so that name is simply cut and loses its final dot.
  it.each([
    ['../../etc/notes.txt', 'notes.txt'],
    ['..\\..\\etc\\notes.txt', 'notes.txt'],
    ['.profile', 'profile'],
    ['report. ', 'report'],
    ['a:b?.txt', 'a_b_.txt'],
    ['a\u202egpj.exe', 'agpj.exe'],
    ['a\u061c\u200f.exe', 'a.exe'],
    ['nul', '_nul'],
    ['COM1.log', '_COM1.log'],
    ['comet.txt', 'comet.txt'],
    ['...', 'file'],
    [undefined, 'file'],
    [`${'a'.repeat(196)}.PDF`, `${'a'.repeat(116)}.pdf`],
    [`${'a'.repeat(119)}.abcdefghijk`, 'a'.repeat(119)],
    // File systems limit the bytes of a name. No character is cut in half.
    [`${'漢'.repeat(100)}.txt`, `${'漢'.repeat(72)}.txt`],
    [`${'🐈'.repeat(100)}.txt`, `${'🐈'.repeat(54)}.txt`],
    [`${'a'.repeat(119)}🐈`, 'a'.repeat(119)],
    [`a${'é🐈'.repeat(60)}`, `a${'é🐈'.repeat(36)}é`],
  ])('%j becomes %j', (name, clean) => expect(safeFileName(name)).toBe(clean));

  it('is fast for a name with very many dots', () => {
    // Processor time is measured instead of elapsed time, so waiting for other programs doesn't
    // count. It comes in microseconds, hence the division.
    const start = process.cpuUsage();
    expect(safeFileName(`a${'.'.repeat(200_000)}pdf`)).toMatch(/^a\.*pdf$/);
    expect(process.cpuUsage(start).user / 1000).toBeLessThan(2000);
  });
});

describe('attachmentIdFromUrl', () => {
  // The slash at the end is deliberate input: the base is compared without it. The address with
  // "/../" begins like the base as text, but fails once its path is resolved.
  const api = 'https://api.example.com/v1/';
  it.each([
    ['https://api.example.com/v1/bolm/attachments/a_1-b/content?dl=1', 'a_1-b'],
    ['https://api.example.com.evil.example/v1/bolm/attachments/a/content', null],
    ['https://api.example.com@evil.example/v1/bolm/attachments/a/content', null],
    ['https://api.example.com/v1/../bolm/attachments/a/content', null],
    ['https://api.example.com/v1/bolm/attachments/a%2Fb/content', null],
    ['https://api.example.com/v1/bolm/attachments/a/content/more', null],
    [`https://api.example.com/v1/bolm/attachments/${'a'.repeat(81)}/content`, null],
  ])('%s gives %j', (address, id) => expect(attachmentIdFromUrl(address, api)).toBe(id));

  it('refuses a user name even on the right host', () => {
    const address = 'https://api.example.com/bolm/attachments/a/content';
    expect(attachmentIdFromUrl(address, 'https://api.example.com')).toBe('a');
    // With the user name in the base too, the prefix and origin match, so only the check for
    // credentials can refuse.
    expect(attachmentIdFromUrl(address.replace('//', '//me@'), 'https://me@api.example.com')).toBeNull();
  });
});

it('opens each kind of file in the way that the platform supports', () => {
  const files: [name: string, mime: string | null][] = [
    ['setup.exe', 'image/png'],
    ['notes.md', null],
    ['notes.md', 'text/javascript; charset=utf-8'],
    ['logo.svg', 'image/svg+xml'],
    ['photo', 'IMAGE/PNG'],
    ['scan.pdf', null],
    ['list.csv', null],
  ];
  const kinds = Object.fromEntries(
    ['darwin', 'win32', 'linux', 'web'].map((platform) => [
      platform,
      files.map(([name, mime]) => previewKind({ name, mime }, platform)),
    ]),
  );
  // An executable extension or type outweighs the other one: setup.exe is downloaded despite its
  // image type, and notes.md despite its extension.
  const windows = ['download', 'markdown', 'download', 'download', 'image', 'pdf', 'text'];
  expect(kinds).toEqual({
    darwin: ['quicklook', 'markdown', ...Array(5).fill('quicklook')],
    win32: windows,
    linux: windows,
    web: Array(7).fill('download'),
  });
});

it('treats a cached file as outdated after a day, or if its date is in the future', () => {
  // The ages are 0, -1 and exactly one day; the lifetime itself already counts as outdated.
  expect([cacheFresh(1000, 1000), cacheFresh(1001, 1000), cacheFresh(0, 86_400_000)]).toEqual([
    true,
    false,
    false,
  ]);
});
