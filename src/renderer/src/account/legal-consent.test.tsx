// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import type { LegalConsentStatus } from '@/lib/records/legal';
import { setLanguage } from '@/lib/texts/translate';
import { watchWriting } from '@/lib/writing';
import { currentLegalConsent, loadLegalConsent, setLegalConsent } from '@/store/session/legal-consent';
import { INITIAL_APP_STATE, setApi, setState } from '@/store/state';
import { LegalConsentGate } from './legal-consent-dialog';
import { consentAcceptBody, consentTitleKey, isCurrentAcceptance } from './legal-rules';

/**
 * The documents aren't in the order in which the dialog shows them, and `cookies` is a type that
 * it doesn't know.
 */
const asked: LegalConsentStatus = {
  action: 'must',
  documents: [
    { document_type: 'dpa', version: 2 },
    { document_type: 'terms', version: 4 },
    { document_type: 'cookies', version: 1 },
  ],
  requires_consent: true,
  blocks_work: true,
  can_defer: true,
  pending: true,
};
/** Clicks "Agree" after the short time in which the new button ignores clicks. */
function agree() {
  // Moves the clock forward for this one click only. It is restored at once, so that later waits
  // run on real time.
  const now = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1000);
  fireEvent.click(screen.getByText('Agree'));
  now.mockRestore();
}

/**
 * Tests compare with this very object by `toBe`, which proves that the store holds this answer and
 * not a similar one.
 */
const nothing: LegalConsentStatus = { action: 'none', documents: [] };
const api = { getLegalConsent: vi.fn(), acceptLegalConsent: vi.fn(), deferLegalConsent: vi.fn() };
/**
 * The context that the API client reports. A test can change it before the app state follows.
 */
let context: string;

beforeEach(() => {
  setLanguage('en');
  for (const call of Object.values(api)) call.mockReset();
  api.getLegalConsent.mockResolvedValue(asked);
  context = 'personal';
  setApi({ ...api, contextHeaderValue: () => context } as unknown as ApiClient);
  setState({ ...INITIAL_APP_STATE, loading: false });
});
afterEach(() => {
  cleanup();
  // The consent status is shared by the whole module and would otherwise leak into the next test.
  setLegalConsent(null);
  setApi(undefined);
});

test('documents have a fixed order, and unknown ones are left out', () => {
  // `terms` comes before `dpa` although the service sent them the other way round, and `cookies`
  // appears in neither the title nor the body.
  expect(consentTitleKey(asked)).toBe('legalConsent.title.terms-dpa');
  expect(consentAcceptBody(asked, 'en').documents).toEqual([
    { document_type: 'terms', version: 4 },
    { document_type: 'dpa', version: 2 },
  ]);
});

// Only two equal versions count as current. A missing version on either side means that there is
// no valid consent.
test.each([
  [3, 3, true],
  [3, 4, false],
  [3, null, false],
  [null, 3, false],
])('consent to version %s is current if %s is in force: %s', (accepted_version, current_version, current) => {
  expect(isCurrentAcceptance({ accepted_version, current_version })).toBe(current);
});

test('the consent dialog appears only after the person has stopped typing', async () => {
  const end = watchWriting();
  // Counts as typing because the watch is already running. The dialog has to wait although the
  // status arrives at once.
  fireEvent.keyDown(document.body, { key: 'a' });
  render(<LegalConsentGate />);
  await waitFor(() => expect(currentLegalConsent()).toEqual(asked));
  // The status is already there at this point, so only the recent key press can be holding the
  // dialog back.
  expect(screen.queryByText('Agree')).toBeNull();
  await waitFor(() => screen.getByText('Agree'));
  end();
});

test('a late response from before the consent does not bring the question back', async () => {
  render(<LegalConsentGate />);
  await screen.findByText('Agree');
  let late = (_: LegalConsentStatus) => {};
  api.getLegalConsent.mockReturnValue(
    new Promise((answer) => {
      late = answer;
    }),
  );
  // This load starts before the consent and is answered after it, so its answer describes an
  // outdated state.
  const load = loadLegalConsent();
  api.acceptLegalConsent.mockResolvedValue(nothing);
  // This click is ignored: it may have been meant for something that the dialog has covered.
  fireEvent.click(screen.getByText('Agree'));
  expect(api.acceptLegalConsent).not.toHaveBeenCalled();
  agree();
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  // If this answer were stored, the dialog would open again right after the person agreed.
  late(asked);
  await load;
  expect(currentLegalConsent()).toBe(nothing);
});

test('a click on "Agree" does not apply to an organisation that was opened in the meantime', async () => {
  render(<LegalConsentGate />);
  await screen.findByText('Agree');
  let late = (_: LegalConsentStatus) => {};
  // Only the next load hangs. Later ones use the lasting mock value again.
  api.getLegalConsent.mockReturnValueOnce(new Promise((answer) => (late = answer)));
  const load = loadLegalConsent();
  // The client already works for the other organisation, while the dialog still shows the question
  // for the previous one. Consent given now would be recorded for the wrong one.
  context = 'o-nord';
  agree();
  expect(api.acceptLegalConsent).not.toHaveBeenCalled();

  api.getLegalConsent.mockResolvedValue(nothing);
  // The dialog must disappear as soon as the organisation changes, without waiting for the new
  // status.
  act(() => setState({ contextOrgId: 'o-nord' }));
  expect(screen.queryByRole('dialog')).toBeNull();
  // Belongs to the previous context, so it must not replace the status of the organisation that is
  // now open.
  late(asked);
  await load;
  await waitFor(() => expect(currentLegalConsent()).toBe(nothing));
});

test('a deferred question returns after a refused request; a used-up "Later" shows no error', async () => {
  // With this action the gate shows no dialog, even though the documents are still listed as
  // pending.
  const deferred = { ...asked, action: 'deferred', can_defer: false };
  api.getLegalConsent.mockResolvedValue(deferred);
  render(<LegalConsentGate />);
  await waitFor(() => expect(currentLegalConsent()).toBe(deferred));
  expect(screen.queryByRole('dialog')).toBeNull();

  // Brings the question back although the service keeps answering `deferred`. The load that
  // follows must not hide it again.
  window.dispatchEvent(new Event('bolm-legal-consent'));
  // The workspace has finished loading, which also reloads the status.
  void loadLegalConsent();
  // The service refuses a second deferral. The dialog then reloads the status, gets `deferred` and
  // closes without an error.
  api.deferLegalConsent.mockRejectedValue(new ApiError(409, '', '', {}, { code: 'defer_used' }));
  fireEvent.click(await screen.findByText('Later'));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(screen.queryByRole('alert')).toBeNull();
});

test('after "Later", a failed consent is shown, and both buttons work again immediately', async () => {
  const deferred = { ...asked, action: 'deferred', can_defer: false };
  api.getLegalConsent.mockResolvedValue(deferred);
  render(<LegalConsentGate />);
  await waitFor(() => expect(currentLegalConsent()).toBe(deferred));
  window.dispatchEvent(new Event('bolm-legal-consent'));
  // Kept for a comparison below. A dialog that was mounted anew would have lost its error message.
  const dialog = await screen.findByRole('dialog');

  let answer = (_: LegalConsentStatus) => {};
  // Each load stays open, and `answer` resolves the latest one.
  api.getLegalConsent.mockImplementation(() => new Promise((resolve) => (answer = resolve)));
  api.acceptLegalConsent.mockRejectedValue(new ApiError(500, ''));
  agree();
  await screen.findByRole('alert');
  // The reload after the failed consent returns `deferred`. Unlike after a used-up "Later", the
  // same dialog must stay open with its error.
  await act(async () => answer(deferred));
  expect(screen.getByRole('dialog')).toBe(dialog);
  expect(screen.getByRole('alert')).toBeTruthy();

  // A second attempt reaches the service only if the first has released the buttons.
  agree();
  await screen.findByRole('alert');
  api.deferLegalConsent.mockRejectedValue(new ApiError(409, '', '', {}, { code: 'defer_used' }));
  // The refused deferral starts a reload that the dialog waits for, and its answer `deferred` now
  // closes the dialog.
  await act(async () => fireEvent.click(screen.getByText('Later')));
  await act(async () => answer(deferred));
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('without "Later", a blocking question closes only with consent, and a failure is shown', async () => {
  api.getLegalConsent.mockResolvedValue({ ...asked, can_defer: false });
  api.acceptLegalConsent.mockRejectedValue(new ApiError(500, ''));
  render(<LegalConsentGate />);
  await screen.findByText('Agree');
  agree();
  await screen.findByText('This could not be saved right now.', { exact: false });
  // Escape must neither close the dialog nor send a deferral, because this status doesn't offer
  // one.
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(screen.getByRole('dialog')).toBeTruthy();
  expect(api.deferLegalConsent).not.toHaveBeenCalled();
});
