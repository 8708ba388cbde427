// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { normalizePrivacySettings, type PrivacySettings } from '@/lib/api/privacy-settings';
import { openWorkspace } from '@/store/testing/workspace';
import { usePrivacySettings } from './use-privacy-settings';

afterEach(cleanup);

const settings = (fields: object = {}) =>
  normalizePrivacySettings({ enabled: false, auto_detect: true, ...fields });

/**
 * Returns a promise that the test settles itself, to choose the order in which responses arrive.
 */
function later<T>() {
  let resolve = (_: T) => {};
  const promise = new Promise<T>((done) => {
    resolve = done;
  });
  // The promise runs its callback synchronously, so `resolve` is already the real function here
  // and no longer the placeholder.
  return { promise, resolve };
}

test('keeps edits made during a save, and ignores a response that is older than the save', async () => {
  const getPrivacySettings = vi.fn().mockResolvedValue(settings());
  const answer = later<PrivacySettings | null>();
  const updatePrivacySettings = vi.fn(() => answer.promise);
  openWorkspace({ getPrivacySettings, updatePrivacySettings });
  const { result } = renderHook(() => usePrivacySettings('o'));
  // Lets the first load finish. Until then `saved` is null and `edit` does nothing.
  await act(async () => {});

  await act(async () => result.current.edit({ enabled: true }));
  const early = later<PrivacySettings>();
  getPrivacySettings.mockReturnValue(early.promise);
  // This load starts before the save but is answered after it. `void` keeps `act` from waiting for
  // a promise that is settled only further down.
  await act(async () => void result.current.load());
  await act(async () => void result.current.save());
  // The save has already taken its patch, `{ enabled: true }`. This edit must therefore stay
  // pending when the save succeeds.
  await act(async () => result.current.edit({ images: false }));
  await act(async () => answer.resolve(settings({ enabled: true })));
  // Still says that protection is off. Applying the save's answer has overtaken this load, so
  // `saved` keeps `enabled: true`.
  await act(async () => early.resolve(settings()));

  expect(result.current.saved?.enabled).toBe(true);
  expect(result.current.pending).toEqual({ images: false });
  expect(updatePrivacySettings).toHaveBeenCalledWith('o', { enabled: true }, false);
});

test('protection switched off by a request without a response doesn’t show as on', async () => {
  const getPrivacySettings = vi.fn().mockResolvedValue(settings({ enabled: true }));
  const updatePrivacySettings = vi.fn().mockRejectedValue(new Error('offline'));
  openWorkspace({ getPrivacySettings, updatePrivacySettings });
  const { result } = renderHook(() => usePrivacySettings('o'));
  await act(async () => {});

  await act(async () => result.current.edit({ enabled: false }));
  // From here on the service reports protection as off, as if it had stored the change although
  // its response got lost.
  getPrivacySettings.mockResolvedValue(settings());
  // `save` starts a reload and then throws without waiting for it. `act` lets the reload finish as
  // well.
  await act(async () => void (await expect(result.current.save()).rejects.toThrow()));
  // With the edit gone, `shown` depends on `saved` alone. Without the reload it would go back to
  // `enabled: true`.
  await act(async () => result.current.discard());

  expect(result.current.shown?.enabled).toBe(false);
});
