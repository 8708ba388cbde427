import type { BolmBridge } from '@shared/bolm-bridge';
import { expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import { setApi, setBridge } from '../state';
import { checkRefusedSession, endRefusedSession, holdSession, renewSession } from './session-end';

test('a refused session ends when the last hold is released, unless it was renewed', () => {
  const bridge = { logout: vi.fn(), setSession: vi.fn(async () => {}) };
  setBridge(bridge as unknown as BolmBridge);
  setApi({} as ApiClient);
  const [dialog, codes] = [holdSession('edits'), holdSession()];
  endRefusedSession();
  codes();
  expect(bridge.logout).not.toHaveBeenCalled();
  dialog();
  expect(bridge.logout).toHaveBeenCalledOnce();

  // The first client is already marked as ended. A new object is needed, because `renewSession`
  // remembers the client it replaces by identity.
  setApi({} as ApiClient);
  const again = holdSession();
  endRefusedSession();
  renewSession('new');
  again();
  expect(bridge.setSession).toHaveBeenCalledWith({ token: 'new' });
  expect(bridge.logout).toHaveBeenCalledOnce();
});

test('refused requests of a replaced session don’t end the new one', async () => {
  const logout = vi.fn();
  const setSession = vi.fn(async () => {});
  setBridge({ logout, setSession } as unknown as BolmBridge);
  const getProfile = async () => {
    throw new ApiError(401, 'signed out');
  };
  setApi({ getProfile } as unknown as ApiClient);
  renewSession('new');
  await checkRefusedSession();
  expect(logout).not.toHaveBeenCalled();
  // Saving the new token fails, so nothing will replace the session. `renewSession` then forgets
  // the replaced client and signs out after all, but only once the rejection is handled, hence the
  // wait.
  setSession.mockRejectedValueOnce(new Error('disk full'));
  renewSession('newer');
  await vi.waitFor(() => expect(logout).toHaveBeenCalledOnce());
  setApi(undefined);
});

test('a refusal ends the session only if the profile is refused too, which is requested only once', async () => {
  const logout = vi.fn();
  setBridge({ logout } as unknown as BolmBridge);
  const getProfile = vi.fn(async () => ({}));
  setApi({ getProfile } as unknown as ApiClient);
  await checkRefusedSession();
  getProfile.mockRejectedValueOnce(new ApiError(0, 'offline'));
  await checkRefusedSession();
  expect(logout).not.toHaveBeenCalled();
  getProfile.mockRejectedValueOnce(new ApiError(401, 'signed out'));
  // The second call returns at once, because the first is still asking for the same client. With
  // the successful and the offline request before, that makes three.
  await Promise.all([checkRefusedSession(), checkRefusedSession()]);
  expect(logout).toHaveBeenCalledOnce();
  expect(getProfile).toHaveBeenCalledTimes(3);
  setApi(undefined);
});
