// @vitest-environment happy-dom
import type { BolmBridge, BolmConfig, PreviewFileResult } from '@shared/bolm-bridge';
import { beforeEach, expect, test, vi } from 'vitest';
import { loadLatestMessages } from '@/store/conversations/message-loading';
import { TestService } from '@/store/testing/service';
import { getState, setBridge, setPlatformConfig, setState } from '../state';
import {
  downloadAttachment,
  imageHintShown,
  loadMarkdownPreview,
  markImageHintShown,
  openAttachmentPreview,
  removeSentAttachment,
  saveAttachmentToDevice,
} from './attachments';

let service: TestService;
/**
 * The cast lets a test supply just the methods it needs. The code under test checks for absent
 * ones and takes another path.
 */
const bridge = (methods: object) => setBridge(methods as BolmBridge);
const platform = (name: string) => setPlatformConfig({ platform: name } as BolmConfig);
beforeEach(() => {
  service = new TestService();
  localStorage.clear();
  platform('linux');
  // Vitest runs a function returned from `beforeEach` after the test, so no bridge is left over
  // for the next one.
  return () => setBridge(undefined);
});

/**
 * The address already has a query, so `dl=1` has to be joined with `&` instead of `?`.
 */
const file = (name: string, mime = '') => ({ id: 'f', name, mime, url: '/f?v=1' });

test.each([
  [{ saved: true }, 'saved'],
  [{ saved: false }, 'cancelled'],
  [{ saved: false, error: 'full' }, 'error'],
])('if the application process returns %j, the download is reported as %s', async (answer, result) => {
  // The last two answers both have `saved: false`. Only the error text separates a failure from a
  // person who closed the dialog.
  const saveFile = vi.fn(async () => answer);
  bridge({ saveFile });
  expect(await downloadAttachment(file('a.txt'))).toBe(result);
  expect(saveFile).toHaveBeenCalledWith({ url: 'https://service.test/f?v=1&dl=1', name: 'a.txt' });
});

// `null` stands for a file that must be handled without asking the application process. The last
// expectation checks this with a call count of 0.
test.each<[string, PreviewFileResult | null, object]>([
  ['a.png', null, { kind: 'image' }],
  ['a.zip', null, { kind: 'downloaded', result: 'cancelled' }],
  ['a.pdf', { ok: true, mode: 'pdf' }, { kind: 'shown' }],
  [
    'a.txt',
    { ok: true, mode: 'text', text: 'x', truncated: true },
    { kind: 'text', text: 'x', truncated: true },
  ],
  ['a.txt', { ok: false, mode: 'download' }, { kind: 'downloaded', result: 'cancelled' }],
  ['a.txt', { ok: false, error: 'too large' }, { kind: 'error', error: 'too large' }],
])('the preview of %s, answered with %j, results in %j', async (name, answer, result) => {
  const previewFile = vi.fn(async () => answer);
  // `saveFile` reports an unsaved file without an error, so each case that falls back to a
  // download ends as `cancelled`.
  bridge({ previewFile, saveFile: async () => ({ saved: false }) });
  expect(await openAttachmentPreview(file(name))).toEqual(result);
  expect(previewFile).toHaveBeenCalledTimes(answer ? 1 : 0);
});

test('the preview of a Markdown file is loaded only if the application process can read it', async () => {
  // No bridge is set yet, so there is nobody to read the file.
  expect(await loadMarkdownPreview(file('a.md'))).toBeNull();
  bridge({ previewFile: async () => ({ ok: true, mode: 'markdown', text: '# x' }) });
  expect(await loadMarkdownPreview(file('a.md'))).toEqual({ text: '# x', truncated: false });
  expect(await loadMarkdownPreview(file('a.txt'))).toBeNull();
  // The bridge from above is still set. Only the platform differs, and that alone must rule out
  // the preview.
  platform('web');
  expect(await loadMarkdownPreview(file('a.md'))).toBeNull();
});

test('the service is told only once on which device an agent’s file was saved', async () => {
  // Vitest records a call before it runs the implementation. The length is therefore 1 during the
  // first save, giving `already: false`, and 2 during the second, giving `true`.
  const save = vi.fn(async () => ({ saved: true, path: '/d/a.txt', already: save.mock.calls.length > 1 }));
  bridge({ downloads: { save }, device: { get: async () => ({ name: 'Desk' }) } });
  const saved = { result: 'saved', path: '/d/a.txt' };
  expect(await saveAttachmentToDevice('m', file('a.txt'), { agentId: 'a' })).toEqual(saved);
  expect(await saveAttachmentToDevice('m', file('a.txt'))).toEqual(saved);
  // Saving doesn't wait for the report to the service, so the test has to poll for it.
  await vi.waitFor(() => expect(service.count('markDeviceFileSaved')).toBe(1));
  expect(service.calls.at(-1)).toEqual([
    'markDeviceFileSaved',
    'm',
    { device: 'linux', device_name: 'Desk', via: 'chat' },
  ]);
  expect(save.mock.calls[0]).toMatchObject([{ messageId: 'm', agentId: 'a', agentName: null }]);
});

test('a deleted file leaves a mark in its message, or disappears from file lists if that is unknown', async () => {
  const attachments = ['f1', 'f2'].map((id) => ({ id, name: id, url: `/${id}`, kind: 'image' }));
  const message = service.write({ attachments });
  await loadLatestMessages('general');
  // `f2` is at index 1 of `['f1', 'f2']`, which becomes the `position` in its mark.
  await removeSentAttachment('f2', message);
  expect(getState().lists.general?.items).toMatchObject([
    {
      attachments: [{ id: 'f1' }],
      meta: { deleted_attachments: [{ id: 'f2', kind: 'image', position: 1 }] },
    },
  ]);
  await removeSentAttachment('f3');
  expect(getState().goneFiles.attachments).toEqual({ f2: true, f3: true });
});

test('the hint about pictures is shown once in every context', () => {
  markImageHintShown();
  expect(imageHintShown()).toBe(true);
  // The storage key contains the context, so the mark set above doesn't count for another
  // organisation.
  setState({ contextOrgId: 'o' });
  expect(imageHintShown()).toBe(false);
});
