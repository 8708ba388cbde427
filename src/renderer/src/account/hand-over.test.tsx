// @vitest-environment happy-dom
import type { BolmBridge } from '@shared/bolm-bridge';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { takeEmailStatusHandOver } from '@/store/session/email-status';
import { setBridge, setPlatformConfig } from '@/store/state';
import { LoginForm } from './login-form';
import { TwoFactorForm } from './two-factor-form';

/**
 * Both mocks are shared by the tests. `setSession` is reset before each test, so its call counts
 * start at zero.
 */
const setSession = vi.fn();
const openExternal = vi.fn();
/**
 * Holds the listeners that are registered at the moment. A size of 0 proves that the form has
 * unsubscribed.
 */
let links: Set<(link: string) => void>;
const arrive = (link: string) => {
  // Loops over a copy, because a listener may unsubscribe itself while it handles the link.
  for (const listener of [...links]) listener(link);
};

beforeEach(() => {
  setLanguage('en');
  links = new Set();
  const onDeepLink: BolmBridge['onDeepLink'] = (listener) => {
    links.add(listener);
    return () => links.delete(listener);
  };
  setBridge({ setSession, openExternal, onDeepLink } as unknown as BolmBridge);
  setPlatformConfig({ apiBase: 'https://api.example' } as Parameters<typeof setPlatformConfig>[0]);
  // Every request succeeds with the same session, so the only thing that can fail in these tests
  // is the hand-over to the bridge.
  vi.stubGlobal('fetch', async () =>
    Response.json({ token: 't', refresh_token: 'r', user: { email: 'a@b.example', emailVerified: false } }),
  );
  setSession.mockReset().mockRejectedValue(new Error('The vault is shut'));
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

const noop = () => {};
const challenge = { token: 'c', methods: ['totp' as const], email: 'a@b.example' };

test('after a code, a failed hand-over of the session shows why, and the form still works', async () => {
  render(<TwoFactorForm challenge={challenge} onBack={noop} setMood={noop} />);
  // Puts all six digits into the first box at once. The test clicks no button, so the form has to
  // submit by itself.
  const enter = () => fireEvent.change(screen.getByLabelText('Digit 1'), { target: { value: '123456' } });
  enter();
  expect((await screen.findByRole('alert')).textContent).toBe('The vault is shut');
  // The e-mail status must not be used for the next person who signs in.
  expect(takeEmailStatusHandOver()).toBeNull();

  setSession.mockReset().mockResolvedValue(undefined);
  enter();
  await waitFor(() => expect(setSession).toHaveBeenCalledExactlyOnceWith({ token: 't', refreshToken: 'r' }));
  expect(takeEmailStatusHandOver()).toEqual({ verified: false, email: 'a@b.example' });
});

test('a passkey sign-in accepts only its own link, and a failed hand-over brings the form back', async () => {
  const view = render(
    <LoginForm email="" setEmail={noop} go={noop} onTwoFactor={noop} invite={null} setMood={noop} />,
  );
  const start = async () => {
    fireEvent.click(screen.getByText('Sign in with a passkey'));
    await screen.findByText('Open the page again');
  };
  await start();
  // The mode and the `cc` value stand after the `#`, a part of the address that a browser doesn't
  // send to the server.
  expect(openExternal.mock.lastCall?.[0]).toMatch(
    /^https:\/\/api\.example\/auth\/passkey\?lang=en#mode=login&cc=[\w-]{43}$/,
  );
  // The form must ignore both links and keep waiting: the first has the mode of another flow, the
  // second a slash after `passkey`.
  arrive('zavi-bolm://auth/passkey?mode=register&code=x');
  arrive('zavi-bolm://auth/passkey/?code=x');
  expect(setSession).not.toHaveBeenCalled();
  // Capital letters make no difference. This link ends the wait, so its listener must be gone even
  // though the hand-over fails.
  arrive('ZAVI-BOLM://AUTH/PASSKEY?code=x');
  expect((await screen.findByRole('alert')).textContent).toBe('The vault is shut');
  expect(links.size).toBe(0);

  // A link without a code also ends the wait, but it brings the form back without an error.
  await start();
  arrive('zavi-bolm://auth/passkey');
  await screen.findByText('Sign in with a passkey');
  expect(screen.queryByRole('alert')).toBeNull();

  await start();
  view.unmount();
  expect(links.size).toBe(0);
});
