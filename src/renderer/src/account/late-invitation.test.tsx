// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { watchWriting } from '@/lib/writing';
import { setPlatformConfig } from '@/store/state';
import { AuthScreens } from './auth-screens';
import { clearPendingInvite, setPendingInvite } from './pending-invite';

let endWatch = () => {};
beforeEach(() => {
  setLanguage('en');
  // The watch has to run before a test types, otherwise the input would go unnoticed.
  endWatch = watchWriting();
  setPlatformConfig({ apiBase: 'https://api.example' } as Parameters<typeof setPlatformConfig>[0]);
});
afterEach(() => {
  endWatch();
  cleanup();
  clearPendingInvite();
  vi.unstubAllGlobals();
});

/**
 * The flag also serves as the token, `true` or `false`. `act` waits until the load has finished
 * and the screens have rendered its result.
 */
async function invite(user_exists: boolean) {
  const info = { status: 'pending', email: 'mira@example.com', org_name: 'Nordlicht', user_exists };
  vi.stubGlobal('fetch', async () => Response.json(info));
  await act(() => setPendingInvite(String(user_exists)));
}
const focused = () => document.activeElement?.id;

test('the focus moves to the password when a late invitation fills in the address', async () => {
  render(<AuthScreens />);
  expect(focused()).toBe('login-email');
  await invite(true);
  expect(screen.getByLabelText('Email')).toHaveProperty('value', 'mira@example.com');
  expect(focused()).toBe('login-pw');
});

test('a late invitation does not change the view while the person is typing a password', async () => {
  render(<AuthScreens />);
  const password = screen.getByLabelText('Password');
  password.focus();
  // Focus alone isn't writing. This input event is what tells the watch that the person is typing.
  fireEvent.input(password, { target: { value: 'secr' } });
  await invite(false);
  // Compares the element itself: a field that was created anew would have lost the focus and the
  // typed text, even if it looked the same.
  expect(document.activeElement).toBe(password);
  expect(password.isConnected).toBe(true);
});
