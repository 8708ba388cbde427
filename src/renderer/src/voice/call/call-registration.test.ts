// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { emitPageEvent } from '@/lib/page-events';
import { setApi, setBridge } from '@/store/state';
import { registerCall } from './call-registration';

test.each([
  ['is hung up before the service has returned its id', false, false],
  ['is hung up', true, false],
  ['is taken over', true, true],
])('quitting waits until the service knows about the end of a call that %s', async (_, isNamed, isTaken) => {
  // What the desktop application is told: true while there is work it must wait for, false once it
  // may quit.
  const waits: boolean[] = [];
  let begin = (_id: string) => {};
  let confirm = () => {};
  const startVoiceCall = vi.fn(
    () =>
      new Promise<string>((done) => {
        begin = done;
      }),
  );
  const endVoiceCall = vi.fn(
    (_id: string) =>
      new Promise<void>((done) => {
        confirm = done;
      }),
  );
  setApi({ startVoiceCall, endVoiceCall } as unknown as ApiClient);
  setBridge({
    tellOpenWork: (on: boolean) => void waits.push(on),
    device: { get: async () => null },
  } as never);

  const end = registerCall({ kind: 'meeting', channelId: 'c' }, () => {});
  await vi.waitFor(() => expect(startVoiceCall).toHaveBeenCalled());
  if (isNamed) begin('call');
  // Lets the waiting promises continue, so that a call which has its id already has stored it
  // before it is hung up.
  await new Promise(setImmediate);
  if (isTaken) emitPageEvent('bolm-call-ended', { call_id: 'call' } as never);
  end();
  // In the first case the id arrives only now, after the end. In the others the promise is already
  // resolved, and this does nothing.
  begin('call');
  await new Promise(setImmediate);
  expect(endVoiceCall.mock.calls).toEqual(isTaken ? [] : [['call']]);
  // The service hasn't confirmed the end yet, so quitting still waits. A call that was taken over
  // needs no confirmation.
  expect(waits).toEqual(isTaken ? [true, false] : [true]);
  confirm();
  await vi.waitFor(() => expect(waits).toEqual([true, false]));
});
