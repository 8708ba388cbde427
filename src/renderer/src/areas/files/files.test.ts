// @vitest-environment happy-dom

import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { Agent } from '@/lib/records/agents';
import type { FileItem } from '@/lib/records/files';
import type { Channel } from '@/lib/records/messages';
import { fileKind, fileKindIcon, fileKindLabel, isPreviewableImage, jumpTarget } from './file-facts';
import { fileOrigin, whereText } from './file-origin';
import { groupFilesByDate, mergeFiles } from './file-sections';
import { useFileList } from './use-file-list';
import './texts';

/**
 * Hoisted because vi.mock runs before the imports, and its factory needs this mock to exist by
 * then.
 */
const fetchFiles = vi.hoisted(() => vi.fn());
vi.mock('@/store/conversations/files', () => ({ fetchFiles }));
// Drops the calls and the implementation, so a test that loads files has to set its own answers.
beforeEach(() => {
  fetchFiles.mockReset();
});

/**
 * A complete plain attachment; each test overrides only the fields it is about.
 */
const file = (fields: Partial<FileItem> = {}): FileItem => ({
  id: '1',
  source: 'attachment',
  name: 'a.txt',
  kind: 'file',
  created_at: '2026-03-10T12:00:00Z',
  author: { type: 'user', id: 'me', name: 'Mira' },
  ...fields,
});

// The columns are name, MIME type, kind, icon and label. 'main.rs' counts as code although its
// type is text/plain, so the extension wins there, while 'notes' has no extension and takes its
// label from the type.
test.each([
  ['report.final.XLSX', null, 'sheet', 'table', 'Excel'],
  ['notes', 'text/plain', 'doc', 'fileText', 'PLAIN'],
  ['archive.tar.gz', null, 'doc', 'file', 'GZ'],
  ['model.blend1', null, 'doc', 'file', 'Datei'],
  ['scan', 'application/pdf', 'pdf', 'fileText', 'PDF'],
  ['main.rs', 'text/plain', 'code', 'code', 'RS'],
])('%s (%s) is of the kind %s', (name, mime, ...facts) => {
  const one = file({ name, mime });
  expect([fileKind(one), fileKindIcon(one), fileKindLabel(one)]).toEqual(facts);
});

test('images are previewed only if the page can show their type', () => {
  const picture = (mime: string) => isPreviewableImage(file({ kind: 'image', mime, url: '/x' }));
  expect(['image/png', 'image/heic', 'image/svg+xml'].map(picture)).toEqual([true, false, false]);
});

test("a file opens in the channel if a thread's root brought it, and in the thread if a reply did", () => {
  const place = { channel_id: 'c', kind: 'channel', name: 'shop', thread_root_id: 'root' } as const;
  // Without a jump target this gives undefined, which differs from the expected null, so the first
  // case also proves that there is a target.
  const rootOf = (message_id: string) => jumpTarget(file({ message_id, place }))?.threadRootId;
  expect([rootOf('root'), rootOf('reply')]).toEqual([null, 'root']);
});

test('the origin of a file is described with the current names of its conversation', () => {
  const agents = new Map([
    ['n', { id: 'n', name: 'Nora' } as Agent],
    ['m', { id: 'm', name: 'Mats' } as Agent],
  ]);
  // The stored name 'alt' appears in none of the expected texts, so a result that used it would
  // fail.
  const dm = (id: string, members: string[]) =>
    ({
      id,
      kind: 'dm',
      name: 'alt',
      members: members.map((one) => ({ type: one === 'me' ? 'user' : 'agent', id: one })),
    }) as Channel;
  // 'gone' is left out of the channels on purpose: its text has to fall back to the name saved
  // with the file, 'Norbert'.
  const context = { meId: 'me', agents, channels: [dm('a', ['me', 'n']), dm('b', ['n', 'm'])] };
  const where = (channel_id: string, thread_root_id?: string) => {
    const place = { channel_id, kind: 'dm', name: 'Norbert', thread_root_id } as const;
    return whereText(fileOrigin(file({ place }), context));
  };
  expect([where('a'), where('a', 't'), where('b'), where('gone')]).toEqual([
    'DM mit Nora',
    'Thread in der DM mit Nora',
    'Nora und Mats',
    'DM mit Norbert',
  ]);
});

test('files are grouped by day, week and month', () => {
  const now = new Date(2026, 2, 10, 15);
  // Builds the time from local parts, with months counted from 0, so the day borders hold in any
  // time zone.
  const at = (...day: [number, number, number, number]) =>
    file({ created_at: new Date(...day).toISOString() });
  // With 10 March as today, the week starts at midnight on 4 March. So 4 March 23:00 is still in
  // it, 3 March 23:00 falls into the month, and March 2025 gets a section of its own.
  const times = [at(2026, 2, 10, 0), at(2026, 2, 4, 23), at(2026, 2, 3, 23), at(2025, 2, 3, 9)];
  // Passing `now` is not enough: the month label is formatted from the file's time alone, yet
  // leaves out the current year. The real clock returns before the assertion, so a failure can't
  // affect later tests.
  vi.setSystemTime(now);
  const labels = groupFilesByDate(times, now).map(({ key, label }) => [key, label]);
  vi.useRealTimers();
  expect(labels).toEqual([
    ['today', 'Heute'],
    ['week', 'Diese Woche'],
    ['2026-2', 'März'],
    ['2025-2', 'März 2025'],
  ]);
});

test('the same id from another source is another file', () => {
  // The second plain file repeats the loaded one and is dropped; the legacy one shares its id '1'
  // but not its source, so it stays.
  const merged = mergeFiles([file()], [file(), file({ source: 'legacy' })]);
  expect(merged.map(({ source }) => source)).toEqual(['attachment', 'legacy']);
});

test('a slow response does not replace the files of a newer filter', async () => {
  // Holds the resolver of each request by its search text, so the test decides which answer comes
  // first.
  const answers: Record<string, (items: FileItem[]) => void> = {};
  fetchFiles.mockImplementation(
    ({ q }) =>
      new Promise((resolve) => {
        answers[q] = (items) => resolve({ items, next_cursor: null });
      }),
  );
  const { result, rerender } = renderHook(({ q }) => useFileList({ q }), { initialProps: { q: 'old' } });
  // The first load has number 1. The cleanup for the old query raises the counter to 2, and the
  // new load takes 3.
  rerender({ q: 'new' });
  await act(async () => answers.new!([file({ name: 'new' })]));
  // Arrives last but still carries number 1, which no longer equals 3, so the hook ignores it.
  await act(async () => answers.old!([file({ name: 'old' })]));
  await waitFor(() => expect(result.current.loading).toBe(false));
  expect(result.current.items.map(({ name }) => name)).toEqual(['new']);
});
