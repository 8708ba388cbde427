// @vitest-environment happy-dom
import type { BolmBridge } from '@shared/bolm-bridge';
import { expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { clientForSession, TestService } from '@/store/testing/service';
import { getApi, getState, setState } from '../state';
import { whenWorkspaceReady } from './deferred';
import { currentEmailStatus } from './email-status';
import { endSession, startSession } from './session';

test('a session that ends while it starts doesn’t load the workspace', async () => {
  const service = new TestService();
  const client = Object.assign(getApi()!, {
    setContext: () => {},
    connect: () => () => {},
    listOrgs: async () => [],
  });
  let answer = () => {};
  const status = { verified: true, email: 'mira@example.com', resend_available_at: null };
  client.getEmailStatus = () =>
    new Promise((resolve) => {
      answer = () => resolve(status);
    });
  // The start now waits for the e-mail status. `endSession` raises `loadGeneration`, so the number
  // noted before the request no longer matches when the answer comes, and `startSession` returns
  // before it sets the phase to ready.
  const started = startSession(client, undefined);
  endSession();
  answer();
  await started;
  expect(getState().phase).not.toBe('ready');
  expect(service.count('listChannels')).toBe(0);
});

test('an action requested before the sign-in runs after it, but not one left over from the last session', async () => {
  const client = clientForSession();
  const [left, asked] = [vi.fn(), vi.fn()];
  setState({ loading: true });
  // Requested while a workspace is loading, so it belongs to that session and must be dropped when
  // the session ends.
  whenWorkspaceReady(left);
  endSession();
  setState({ phase: 'nosession', loading: false });
  whenWorkspaceReady(asked);
  // Ending again while signed out must not drop `asked`, which was requested after the last
  // session had gone.
  endSession();
  await startSession(client, undefined);
  expect([left, asked].map((action) => action.mock.calls.length)).toEqual([0, 1]);
  endSession();
});

test('a late response about the e-mail address of the last session doesn’t affect the next one', async () => {
  const logout = vi.fn(async () => {});
  const bridge = { logout, notifyClear: async () => 0 } as unknown as BolmBridge;
  // The late response either reports an unverified address, which would block the new session, or
  // is a refusal, which could sign the new person out.
  for (const late of [{ verified: false, email: 'old@example.com', resend_available_at: null }, 401]) {
    const before = clientForSession();
    let answer = () => {};
    before.getEmailStatus = () =>
      new Promise((resolve, reject) => {
        answer = () => (typeof late === 'number' ? reject(new ApiError(late, '')) : resolve(late));
      });
    const left = startSession(before, bridge);
    endSession();
    await startSession(clientForSession(), bridge);
    answer();
    await left;
    expect(getState().phase).toBe('ready');
    expect(currentEmailStatus()?.email).toBe('mira@example.com');
    expect(logout).not.toHaveBeenCalled();
    // Ends the subscriptions too, so that the second round starts without those of the first.
    endSession();
  }
});
