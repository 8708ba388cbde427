// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { translate } from '@/lib/texts/translate';
import { expiryOf, shownAddress } from './codex-device-login';
import { runtimeStateKey } from './runtime-state';
import { useLoginPoll } from './use-login-poll';
import './texts';

const updateRuntime = vi.hoisted(() => vi.fn());
vi.mock('@/store/agents/runtimes', () => ({ updateRuntime, loadRuntimeStatus: async () => {} }));
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('polls at most once a second, and stops when the card is removed', async () => {
  updateRuntime.mockResolvedValue(undefined);
  const { unmount } = renderHook(() => useLoginPoll(true));
  await act(() => vi.advanceTimersByTimeAsync(3500));
  expect(updateRuntime).toHaveBeenCalledTimes(4);
  unmount();
  await vi.advanceTimersByTimeAsync(5000);
  expect(updateRuntime).toHaveBeenCalledTimes(4);
});

test('a code’s remaining time is counted from when it was first seen', () => {
  const login = { user_code: 'A', verification_url: '', expires_in: 900 };
  const until = expiryOf(login);
  vi.advanceTimersByTime(60_000);
  expect(expiryOf({ ...login })).toBe(until);
  expect(expiryOf({ ...login, user_code: 'B' })).toBe(until + 60_000);
});

test.each([
  ['auth_expired', 'Fehler'],
  ['paused', 'Nicht verbunden'],
  [' awaiting_login ', 'Wartet auf Bestätigung'],
])('shows the state %s as %s', (state, text) => {
  expect(translate(runtimeStateKey('codex', state))).toBe(text);
});

test('shows only the host and path of an address', () => {
  expect(['https://a.example/device/', 'no address'].map(shownAddress)).toEqual([
    'a.example/device',
    'no address',
  ]);
});
