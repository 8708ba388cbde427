// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { normalizePrivacySettings } from '@/lib/api/privacy-settings';
import type { LegalConsentStatus } from '@/lib/records/legal';
import type { Org } from '@/lib/records/people';
import { setLanguage } from '@/lib/texts/translate';
import { setLegalConsent } from '@/store/session/legal-consent';
import { openWorkspace } from '@/store/testing/workspace';
import { PrivacyQuickSetupDialog } from './quick-setup-dialog';

const getPrivacySettings = vi.fn();
const updatePrivacySettings = vi.fn();
const onClose = vi.fn();
/**
 * Both switches end up off unless `fields` says otherwise, so `{ enabled: true }` leaves exactly
 * one switch for the setup to send.
 */
const settings = (fields: object) => normalizePrivacySettings({ auto_detect: false, ...fields });
const org = (id: string, role: Org['role']) => ({ id, name: id, role }) as Org;
/**
 * Runs inside `act`, so the effect that watches the status, and a retry it starts, have been
 * processed before the next assertion counts requests.
 */
const consent = (pending: boolean) => act(async () => setLegalConsent({ pending } as LegalConsentStatus));
const needsConsent = new ApiError(403, '', '', { code: 'legal_consent_required' });

const open = (named?: string) =>
  act(
    async () =>
      void render(<PrivacyQuickSetupDialog named={named} onClose={onClose} onAllSettings={() => {}} />),
  );
const press = (name: string) => act(async () => void fireEvent.click(screen.getByRole('button', { name })));

beforeEach(() => {
  setLanguage('en');
  vi.resetAllMocks();
  // The person owns 'here' but is only a member of 'there'. A dialog that looked at the role in
  // the current organisation instead of the named one would fail the second test.
  openWorkspace(
    { getPrivacySettings, updatePrivacySettings },
    { contextOrgId: 'here', orgs: [org('here', 'owner'), org('there', 'member')] },
  );
});
afterEach(() => {
  // Unmounts first, so that resetting the status below can't reach a dialog that is still mounted.
  // The status lives outside React and would otherwise carry over into the next test.
  cleanup();
  setLegalConsent(null);
});

test('continues automatically after consent, but only once per click', async () => {
  // Pseudonymisation is already on, so each run sends a single request, for `auto_detect`. The
  // number of calls therefore equals the number of runs.
  getPrivacySettings.mockResolvedValue(settings({ enabled: true }));
  updatePrivacySettings.mockRejectedValue(needsConsent);
  await open();
  await press('Turn on');
  // No consent was pending before either, so this status doesn't cause a retry.
  await consent(false);
  expect(updatePrivacySettings).toHaveBeenCalledTimes(1);

  // The status has to become pending and then stop being pending while the setup waits. This pair
  // starts the second run, which doesn't count as a click and so earns no further retry.
  await consent(true);
  await consent(false);
  expect(updatePrivacySettings).toHaveBeenCalledTimes(2);
  // The service refuses again. Another change of the status doesn't cause a second retry.
  await consent(true);
  await consent(false);
  expect(updatePrivacySettings).toHaveBeenCalledTimes(2);

  // An empty answer is accepted too: the hook then applies the patch to the settings it already
  // has, finds both switches on and reports that it is done.
  updatePrivacySettings.mockResolvedValue(null);
  await press('Try again');
  expect(updatePrivacySettings).toHaveBeenLastCalledWith('here', { auto_detect: true }, false);
  expect(onClose).toHaveBeenCalledOnce();
});

test('uses the person’s role in the organisation that is being set up', async () => {
  getPrivacySettings.mockResolvedValue(settings({ enabled: false }));
  await open('there');
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Turn on' }).disabled).toBe(true);
  expect(screen.getByText('Only admins of this organization can turn privacy on.')).toBeTruthy();
});

test('closing the dialog after the first request prevents the second', async () => {
  // Both switches are off, so an undisturbed setup would send two requests, first `enabled` and
  // then `auto_detect`.
  getPrivacySettings.mockResolvedValue(settings({ enabled: false }));
  let answer = (_: null) => {};
  updatePrivacySettings.mockReturnValue(
    new Promise((resolve) => {
      // A promise runs its executor at once, so `answer` already settles the request by the time
      // the dialog opens.
      answer = resolve;
    }),
  );
  await open();
  await press('Turn on');
  // Unmounts while the first request is unanswered. When the answer arrives, the loop reaches
  // `auto_detect`, sees that the dialog is gone and skips it.
  cleanup();
  await act(async () => answer(null));
  expect(updatePrivacySettings).toHaveBeenCalledTimes(1);
});
