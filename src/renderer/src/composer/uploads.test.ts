// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ABORTED, ApiError } from '@/lib/api/api-error';
import type { Attachment } from '@/lib/records/messages';
import { setApi, setState } from '@/store/state';
import { Uploads } from './uploads';

interface Upload {
  name: string;
  done: (id: string) => void;
  fail: (failure: unknown) => void;
}

let started: Upload[];
let deleted: string[];
const picture = (name = 'a.png') => new File(['x'], name, { type: 'image/png' });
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
      // An abort that comes too late, as it does when the answer is on its way.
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

test('leaving after sending deletes only what was not sent', async () => {
  const uploads = new Uploads('c');
  const leave = uploads.enter();
  uploads.add([picture('sent.png')]);
  started[0]?.done('sent');
  await settle();
  expect(uploads.take().map(({ id }) => id)).toEqual(['sent']);
  uploads.add([picture('ready.png'), picture('late.png')]);
  started[1]?.done('ready');
  await settle();
  leave();
  uploads.add([picture('still being read.png')]);
  expect(started).toHaveLength(3);
  started[2]?.done('late');
  await settle();
  expect(deleted).toEqual(['ready', 'late']);
});

test('failed files keep their places and say why', async () => {
  const uploads = new Uploads('c');
  uploads.add([
    { name: 'big.bin', type: '', size: 20_971_521 } as File,
    ...Array.from({ length: 11 }, () => picture()),
  ]);
  expect(started).toHaveLength(9);
  expect(uploads.snapshot().error).toContain('10');
  started[0]?.fail(new ApiError(415, ''));
  started[1]?.fail(new ApiError(ABORTED, ''));
  started[2]?.fail(new ApiError(0, ''));
  await settle();
  const errors = uploads.snapshot().drafts.map(({ error }) => error);
  expect(errors.slice(0, 4)).toEqual([
    'Größer als 20 MB',
    'Dateityp wird nicht unterstützt',
    undefined,
    'Keine Verbindung',
  ]);
  uploads.add([picture()]);
  expect(uploads.snapshot().drafts).toHaveLength(10);
});

test('a local picture lives as long as a message that failed', async () => {
  const revoke = vi.spyOn(URL, 'revokeObjectURL');
  const uploads = new Uploads('c');
  uploads.add([picture()]);
  started[0]?.done('f');
  await settle();
  const attachments = uploads.take();
  const entry = { tempId: 't', channelId: 'c', threadRootId: null, content: '', attachments, failed: true };
  setState({ pending: [entry] });
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(revoke).not.toHaveBeenCalled();
  setState({ pending: [] });
  expect(revoke).toHaveBeenCalledExactlyOnceWith(attachments[0]?.preview_url);
});
