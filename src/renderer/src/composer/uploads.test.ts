// @vitest-environment happy-dom

import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ABORTED, ApiError } from '@/lib/api/api-error';
import type { Attachment } from '@/lib/records/messages';
import { setApi, setState } from '@/store/state';
import { Uploads } from './uploads';
import { useUploads } from './use-uploads';

/**
 * One upload that `Uploads` has started. The test decides when it ends, and how.
 */
interface Upload {
  name: string;
  done: (id: string) => void;
  fail: (failure: unknown) => void;
}

let started: Upload[];
let deleted: string[];
const picture = (name = 'a.png') => new File(['x'], name, { type: 'image/png' });
/**
 * Advancing by nothing still lets settled promises run their handlers, so the drafts are up to
 * date afterwards.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  started = [];
  deleted = [];
  const api = {
    uploadAttachment(_channel: string, _file: Blob, name: string) {
      const promise = new Promise<Attachment>((resolve, reject) => {
        started.push({ name, done: (id) => resolve({ id, name, url: `/${id}` }), fail: reject });
      });
      // Has no effect, like an abort that comes too late to stop the response.
      return { promise, abort: () => {} };
    },
    deleteAttachment: async (id: string) => void deleted.push(id),
  };
  setApi(api as unknown as ApiClient);
});
afterEach(() => {
  vi.useRealTimers();
  setApi(undefined);
  setState({ pending: [] });
});

test('files stay with their conversation and their person until they are sent or removed', async () => {
  // The person is unknown at first. The files added then must still be there once the same place
  // is shown with `u-me`.
  const { result, rerender } = renderHook(
    ([userId, place]: [string | undefined, string]) => useUploads(userId, 'c', place),
    { initialProps: [undefined, 'c'] },
  );
  const names = () => result.current.snapshot().drafts.map(({ name, state }) => `${name} ${state}`);
  result.current.add([picture('a.png'), picture('b.png')]);
  rerender(['u-me', 'c']);
  for (const [userId, place] of [
    ['u-me', 'c:thread'],
    ['u-other', 'c'],
  ] as const) {
    rerender([userId, place]);
    expect(names()).toEqual([]);
  }
  // The upload ends while another person's conversation is shown, and must still reach its own
  // draft.
  started[0]?.done('a');
  await settle();
  rerender(['u-me', 'c']);
  expect(names()).toEqual(['a.png done', 'b.png uploading']);
  result.current.remove(result.current.snapshot().drafts[1]!.key);
  // The file was removed during its upload, and the abort above does nothing. The response
  // therefore arrives for a draft that is gone, and the stored file is deleted.
  started[1]?.done('late');
  await settle();
  expect(result.current.take().map(({ id }) => id)).toEqual(['a']);
  rerender(['u-me', 'd']);
  rerender(['u-me', 'c']);
  // Only the late file was deleted. The sent one survives leaving the place, since `take` has
  // already removed it from the drafts.
  expect([names(), deleted]).toEqual([[], ['late']]);
});

test('failed files show the reason, and make room for new ones', async () => {
  const uploads = new Uploads('c');
  // The first file is one byte larger than 20 × 1024 × 1024. Of the 12 files, 10 are taken and two
  // are left out.
  uploads.add([
    { name: 'big.bin', type: '', size: 20_971_521 } as File,
    ...Array.from({ length: 11 }, () => picture()),
  ]);
  // The file that is too big takes a place but is never uploaded, so `started[0]` belongs to the
  // second draft.
  expect(started).toHaveLength(9);
  expect(uploads.snapshot().error).toContain('10');
  started[0]?.fail(new ApiError(415, ''));
  started[1]?.fail(new ApiError(ABORTED, ''));
  started[2]?.fail(new ApiError(0, ''));
  started[3]?.fail(new ApiError(507, 'Dein Speicher ist voll.'));
  started[4]?.fail(new ApiError(507, 'HTTP 507'));
  started[5]?.fail(new ApiError(500, 'KeyError: quota'));
  await settle();
  const errors = uploads.snapshot().drafts.map(({ error }) => error);
  const notOurFault = 'Das liegt nicht an dir. Versuche es gleich noch einmal.';
  // The aborted upload shows no error. With status 507, the service's own sentence is shown, but a
  // bare status phrase gives way to the general text, as does the technical detail of status 500.
  expect(errors.slice(0, 7)).toEqual([
    'Größer als 20 MB',
    'Dateityp wird nicht unterstützt',
    undefined,
    'Keine Verbindung',
    'Dein Speicher ist voll.',
    notOurFault,
    notOurFault,
  ]);
  const names = () => uploads.snapshot().drafts.map(({ name }) => name);
  uploads.add([picture('b.png')]);
  // Ten drafts and a new one are too many, so the first failed file goes. That makes enough room,
  // and the other failed ones stay.
  expect(names()).toEqual([...Array(9).fill('a.png'), 'b.png']);
});

test('all failed files are uploaded when they are added again, even together with others', async () => {
  const uploads = new Uploads('c');
  const photos = Array.from({ length: 6 }, (_, n) => picture(`${n}.png`));
  uploads.add(photos);
  // `splice` empties the list, so that the count below covers only the second round.
  for (const { fail } of started.splice(0)) fail(new ApiError(0, ''));
  await settle();
  uploads.add([...photos, ...Array.from({ length: 4 }, () => picture())]);
  // Failed files don't count towards the maximum, so all 10 fit. The six old drafts are replaced
  // because their names are added again.
  expect([started.length, uploads.snapshot()]).toMatchObject([10, { drafts: { length: 10 }, error: null }]);
});

test('a folder is recognised when its upload fails, and takes no file’s place', async () => {
  const uploads = new Uploads('c');
  const folder = picture('Urlaub');
  // Reading the first byte fails, which is how `Uploads` tells a folder from a file.
  vi.spyOn(folder, 'slice').mockReturnValue({ arrayBuffer: () => Promise.reject(new Error()) } as never);
  uploads.add([folder, ...Array.from({ length: 10 }, () => picture())]);
  started[0]?.fail(new ApiError(0, ''));
  await settle();
  const { drafts, error } = uploads.snapshot();
  // The folder and nine pictures were taken at first. When the folder is dropped, the tenth
  // picture, which was left out, takes its place.
  expect(drafts.map(({ name, state }) => `${name} ${state}`)).toEqual(Array(10).fill('a.png uploading'));
  expect(error).toBe('Ordner lassen sich nicht anhängen');
});

test('a local picture is kept as long as a failed message shows it', async () => {
  const revoke = vi.spyOn(URL, 'revokeObjectURL');
  const uploads = new Uploads('c');
  uploads.add([picture()]);
  started[0]?.done('f');
  await settle();
  const attachments = uploads.take();
  const entry = { tempId: 't', channelId: 'c', threadRootId: null, content: '', attachments, failed: true };
  setState({ pending: [entry] });
  // Even an hour later, the failed message in `pending` still needs the local picture. Its URL is
  // only released once the message is gone.
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(revoke).not.toHaveBeenCalled();
  setState({ pending: [] });
  expect(revoke).toHaveBeenCalledExactlyOnceWith(attachments[0]?.preview_url);
});
