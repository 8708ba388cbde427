// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import { setLanguage } from '@/lib/texts/translate';
import { watchWriting } from '@/lib/writing';
import { setApi, setPlatformConfig, setState } from '@/store/state';
import { InvitationDialog } from './invitation-dialog';
import { clearPendingInvite, setPendingInvite } from './pending-invite';

/**
 * The address has capitals and a trailing space, unlike the one in the profile below. The dialog
 * must still treat them as equal, otherwise it would show the mismatch view without an "Accept"
 * button.
 */
const info = {
  status: 'pending',
  email: 'Mira@Example.com ',
  org_name: 'Nordlicht',
  invited_by: 'Jonas',
  role: 'admin',
  user_exists: true,
};
const accept = vi.fn();
const listOrgs = vi.fn();
/**
 * Keeps the real clock, bound before the spy replaces it. The mock would otherwise call itself
 * without end.
 */
const now = performance.now.bind(performance);
/**
 * Milliseconds that are added to the clock. Tests raise it by 1000 to get past the time in which
 * the button ignores clicks. It is never set back, so the clock doesn't run backwards between
 * tests.
 */
let read = 0;

beforeEach(() => {
  setLanguage('en');
  vi.spyOn(performance, 'now').mockImplementation(() => now() + read);
  accept.mockReset();
  listOrgs.mockReset().mockResolvedValue([]);
  setPlatformConfig({ apiBase: 'https://api.example' } as Parameters<typeof setPlatformConfig>[0]);
  setApi({ acceptInvitation: accept, listOrgs } as unknown as ApiClient);
  // The dialog needs all three: the phase `ready`, no loading in progress and a profile.
  setState({
    phase: 'ready',
    loading: false,
    profile: { user: { id: 'u', email: 'mira@example.com' } } as never,
  });
});
afterEach(() => {
  cleanup();
  clearPendingInvite();
  setApi(undefined);
  vi.unstubAllGlobals();
});

test('a failed load can be retried, and the dialog shows that it is loading', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  // Waits until the load has failed, so the first render already shows the error with its "Try
  // again" button.
  await setPendingInvite('token');
  render(<InvitationDialog onJoined={() => {}} />);
  let answer = (_: Response) => {};
  // This request stays open until the test calls `answer`, which gives it time to see the loading
  // view.
  vi.stubGlobal(
    'fetch',
    () =>
      new Promise<Response>((resolve) => {
        answer = resolve;
      }),
  );
  fireEvent.click(screen.getByText('Try again'));
  expect(screen.getByRole('status').textContent).toContain('Loading invitation');
  answer(Response.json(info));
  await screen.findByText('Jonas invited you to Nordlicht as admin.');
});

// A `not_pending` refusal without a status counts as already accepted, and an unknown code leads
// to the general message.
test.each([
  ['email_mismatch', { invited_email: 'm@b.example' }, 'This invitation is for m@b.example.'],
  ['expired', {}, 'This invitation has expired'],
  ['not_pending', { status: 'revoked' }, 'This invitation was withdrawn.'],
  ['not_pending', {}, 'This invitation has already been accepted.'],
  ['other', {}, 'The invitation couldn’t be accepted.'],
])('an invitation that is refused as %s %j shows the reason', async (code, data, text) => {
  vi.stubGlobal('fetch', async () => Response.json(info));
  await setPendingInvite('token');
  render(<InvitationDialog onJoined={() => {}} />);
  accept.mockRejectedValue(new ApiError(409, '', '', {}, { code, ...data }));
  // This click is ignored: any web page may open the invitation just when the person clicks something else.
  fireEvent.click(screen.getByText('Accept invitation'));
  expect(accept).not.toHaveBeenCalled();
  read += 1000;
  fireEvent.click(screen.getByText('Accept invitation'));
  await screen.findByText(text, { exact: false });
  // An earlier attempt whose response got lost may have accepted it, so the organisations are reloaded.
  expect(listOrgs).toHaveBeenCalledTimes(text.includes('already') ? 1 : 0);
});

test.each([false, true])('joining opens the organisation unless the person writes: %s', async (writes) => {
  vi.stubGlobal('fetch', async () => Response.json(info));
  await setPendingInvite('token');
  const joined = vi.fn();
  render(<InvitationDialog onJoined={joined} />);
  accept.mockResolvedValue({ org_id: 'o' });
  let answer = (_: []) => {};
  // Keeps the reload open, so that the writing below falls between the acceptance and the arrival
  // of the organisations.
  listOrgs.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const endWatch = watchWriting();
  read += 1000;
  fireEvent.click(screen.getByText('Accept invitation'));
  await vi.waitFor(() => expect(listOrgs).toHaveBeenCalled());
  if (writes) document.body.dispatchEvent(new InputEvent('input', { bubbles: true }));
  answer([]);
  // Lets the remaining promise steps run. If the person writes, `joined` isn't called, so there
  // would be no event to wait for.
  await new Promise((resolve) => setTimeout(resolve));
  expect(joined).toHaveBeenCalledTimes(writes ? 0 : 1);
  endWatch();
});
