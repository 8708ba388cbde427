// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { currentEmailStatus, refreshEmailStatus, setEmailStatusValue } from '@/store/session/email-status';
import { setApi, setPlatformConfig } from '@/store/state';
import { parseInviteLink } from './invite-link';
import { clearPendingInvite, getPendingInvite, setPendingInvite } from './pending-invite';

type Answer = (value: unknown) => void;
/**
 * Holds one resolver per request, in the order in which the requests started. Tests can therefore
 * answer them in another order.
 */
let answers: Answer[];
const later = () => new Promise((resolve) => answers.push(resolve));

beforeEach(() => {
  answers = [];
  setPlatformConfig({ apiBase: 'https://api.example' } as Parameters<typeof setPlatformConfig>[0]);
  vi.stubGlobal('fetch', later);
  setApi({ getEmailStatus: later } as unknown as ApiClient);
});
afterEach(() => {
  setApi(undefined);
  vi.unstubAllGlobals();
});

test('a late response does not overwrite a newer status of the e-mail address', async () => {
  const status = { email: 'a@b.example', resend_available_at: null };
  const first = refreshEmailStatus();
  // While a request is running, a second call shares its promise and adds no entry to `answers`.
  expect(refreshEmailStatus()).toBe(first);
  // A value that is set directly makes the running request outdated. The next refresh therefore
  // starts its own request, `answers[1]`, instead of joining the first.
  setEmailStatusValue({ ...status, verified: true });
  const second = refreshEmailStatus();
  answers[0]?.({ ...status, verified: false });
  await first;
  expect(currentEmailStatus()?.verified).toBe(true);
  answers[1]?.({ ...status, verified: true, email: 'new@b.example' });
  await second;
  expect(currentEmailStatus()?.email).toBe('new@b.example');
});

test('only the newest invitation is shown, and none after it was discarded', async () => {
  const info = (org_name: string) => Response.json({ org_name, status: 'pending' });
  const first = setPendingInvite('one');
  const second = setPendingInvite('two');
  // The newer invitation is answered first. The late answer for `one` must then change neither the
  // state nor the stored token.
  answers[1]?.(info('Two'));
  await second;
  answers[0]?.(info('One'));
  await first;
  expect(getPendingInvite()).toMatchObject({ token: 'two', info: { org_name: 'Two' }, loading: false });
  expect(localStorage.getItem('bolm.pendingInvite')).toBe('two');

  // Discarding the invitation during its load must also hold once the answer arrives, in the state
  // as well as in the storage.
  const third = setPendingInvite('three');
  clearPendingInvite();
  answers[2]?.(info('Three'));
  await third;
  expect(getPendingInvite()).toBeNull();
  expect(localStorage.getItem('bolm.pendingInvite')).toBeNull();
});

// In the second case, `%20a%2Bb` is decoded to ` a+b` and then trimmed to `a+b`. `invites` fails
// because only an optional slash may stand between `invite` and the question mark.
test.each([
  ['zavi-bolm://invite?token=abc', 'abc'],
  [' ZAVI-BOLM://INVITE/?x=1&token=%20a%2Bb ', 'a+b'],
  ['zavi-bolm://invite?token=', null],
  ['zavi-bolm://invites?token=abc', null],
  ['zavi-bolm://auth/passkey?token=abc', null],
])('the token of the invitation link %s is %s', (link, token) => {
  expect(parseInviteLink(link)).toBe(token);
});
