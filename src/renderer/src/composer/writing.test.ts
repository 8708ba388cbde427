// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { clearDraft, loadDraft, saveDraft } from './drafts';
import { uploadName } from './file-names';
import { classifyPaste } from './paste';
import { codePointLength, groupDigits, isTooLong } from './text-limit';

const DAY = 24 * 60 * 60 * 1000;
const KEY = 'bolm.drafts.v1:me';

// Tests share one storage, and the uploaded picture's name depends on the clock, so both are reset
// before each test. Months count from 0 in `Date`, so this is 4 March 2026, 05:06:07 in local
// time.
beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 5, 6, 7) });
});

test('an emoji counts as one character, and white space around the text does not count', () => {
  // Each emoji takes two UTF-16 units, so this text has a `length` above 100,000 and still fits:
  // the limit of 50,000 counts code points after trimming. One more emoji exceeds it.
  expect(isTooLong(` ${'😀'.repeat(50_000)}\n`)).toBe(false);
  expect(isTooLong('😀'.repeat(50_001))).toBe(true);
  expect(codePointLength(' ab😀 ')).toBe(3);
  expect([groupDigits(50_000, 'de'), groupDigits(1_234_567, 'en')]).toEqual(['50.000', '1,234,567']);
});

test('drafts expire, make room for newer ones, and leave nothing in the storage when they are cleared', () => {
  saveDraft('me', 'old', 'text');
  vi.advanceTimersByTime(30 * DAY + 1);
  expect(loadDraft('me', 'old')).toBe('');
  // This saves 101 drafts, one millisecond apart so that their ages differ. The last one pushes
  // out the oldest, `c0`, and `c1` to `c100` remain.
  for (let n = 0; n <= 100; n += 1) {
    saveDraft('me', `c${n}`, `text ${n}`);
    vi.advanceTimersByTime(1);
  }
  expect([loadDraft('me', 'c0'), loadDraft('me', 'c1')]).toEqual(['', 'text 1']);
  expect(loadDraft('someone', 'c1')).toBe('');

  for (let n = 1; n <= 100; n += 1) clearDraft('me', `c${n}`);
  // The whole entry must be gone after the last draft is cleared, not just hold an empty object.
  expect(localStorage.getItem(KEY)).toBeNull();
});

test('several drafts of the maximum length survive a restart in full', async () => {
  // Spreading splits by code point and keeps the emoji whole. The nine drafts come to 100,000 + 8
  // × 50,000 = 500,000 UTF-16 units.
  const texts = [...'😀abcdefgh'].map((letter) => letter.repeat(50_000));
  for (const [i, text] of texts.entries()) saveDraft('me', `c${i}`, text);
  // A fresh import loses the module's variables but not `localStorage`, which is what a restart of
  // the page does.
  vi.resetModules();
  const restarted = await import('./drafts');
  expect(texts.every((text, i) => restarted.loadDraft('me', `c${i}`) === text)).toBe(true);
});

test('very long drafts, such as pasted logs, are kept in full and displace no short one', async () => {
  saveDraft('me', 'short', 'text');
  const logs = ['a', 'b', 'c'].map((letter) => letter.repeat(400_000));
  for (const [i, text] of logs.entries()) saveDraft('me', `c${i}`, text);
  expect(logs.every((text, i) => loadDraft('me', `c${i}`) === text)).toBe(true);
  // Up to here the logs may come from memory. After the restart only the short draft is required
  // to be there.
  vi.resetModules();
  const restarted = await import('./drafts');
  expect(restarted.loadDraft('me', 'short')).toBe('text');
});

test('a draft too long for the storage is kept in full for its own person until it is cleared', () => {
  const long = `${'word '.repeat(150_000)}and its end`;
  saveDraft('me', 'general', long);
  saveDraft('me', 'random', 'short');
  expect(loadDraft('me', 'general')).toBe(long);
  expect(loadDraft('other', 'general')).toBe('');
  // The text has 5 × 150,000 + 11 = 750,011 characters, so this entry alone can't supply what
  // `loadDraft` just returned.
  expect(localStorage.getItem(KEY)!.length).toBeLessThan(501_000);
  saveDraft('me', 'general', 'now short');
  expect(loadDraft('me', 'general')).toBe('now short');
  // Clearing must also remove the part that isn't in the storage entry, so the long text is saved
  // again first.
  saveDraft('me', 'general', long);
  clearDraft('me', 'general');
  expect(loadDraft('me', 'general')).toBe('');
});

// The cases are broken JSON, JSON of the wrong kind, and entries with a wrong or missing text.
// Saving afterwards must still work.
test.each(['{', '[]', '7', '{"c":{"text":7,"at":1}}', '{"c":null}'])(
  'invalid drafts in the storage are ignored: %s',
  (stored) => {
    localStorage.setItem(KEY, stored);
    expect(loadDraft('me', 'c')).toBe('');
    saveDraft('me', 'c', 'new');
    expect(loadDraft('me', 'c')).toBe('new');
  },
);

// The columns are the expected result, the clipboard's types, its file names and its text. Text
// wins over a file unless it is merely a link or repeats the names or paths of the files. With no
// types, files or text, the answer is `ask`.
test.each([
  ['text', ['text/plain', 'Files'], ['image.png'], 'Copied words'],
  ['files', ['text/plain', 'Files'], ['image.png'], ' https://example.com/a.png '],
  ['files', ['text/plain', 'Files'], ['holiday.png'], 'holiday.png'],
  ['files', ['text/plain', 'Files'], ['image.png'], 'image.png'],
  ['files', ['text/plain', 'Files'], ['image.png', 'image.jpg'], '/home/me/image.png\n/home/me/image.jpg'],
  ['files', ['Files'], ['Image.TIFF'], ''],
  ['text', ['text/html'], [], ''],
  ['ask', [], [], ''],
] as const)('pastes %s for %j with %j and %j', (kind, types, names, text) => {
  expect(classifyPaste({ types, files: names.map((name) => ({ name })), text })).toBe(kind);
});

test('a picture without a name is named after the time', () => {
  const name = (given: string, type: string) => uploadName({ name: given, type });
  // `image.png` counts as no name, and the ending follows the type: `image/jpeg` gives `.jpg`, an
  // empty type `.png`. A name that merely contains those words stays.
  expect(name('image.png', 'image/jpeg')).toBe('Bild 2026-03-04 05.06.07.jpg');
  expect(name('', '')).toBe('Bild 2026-03-04 05.06.07.png');
  expect(name('my image.png', 'image/png')).toBe('my image.png');
});

test('combining characters in a file name from macOS are replaced by ordinary letters', () => {
  // The letter u followed by U+0308 becomes the single character U+00FC.
  expect(uploadName({ name: 'Gebu\u0308hren.pdf', type: '' })).toBe('Geb\u00fchren.pdf');
});
