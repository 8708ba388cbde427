// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { normalizePrivacySettings } from '@/lib/api/privacy-settings';
import type { LegalConsentStatus } from '@/lib/records/legal';
import type { Org } from '@/lib/records/people';
import { setLanguage } from '@/lib/texts/translate';
import { setLegalConsent } from '@/store/legal-consent';
import { openWorkspace } from '@/store/testing/workspace';
import { PrivacyQuickSetupDialog } from './quick-setup-dialog';

const getPrivacySettings = vi.fn();
const updatePrivacySettings = vi.fn();
const onClose = vi.fn();
const settings = (fields: object) => normalizePrivacySettings({ auto_detect: false, ...fields });
const org = (id: string, role: Org['role']) => ({ id, name: id, role }) as Org;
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
  openWorkspace(
    { getPrivacySettings, updatePrivacySettings },
    { contextOrgId: 'here', orgs: [org('here', 'owner'), org('there', 'member')] },
  );
});
afterEach(() => {
  cleanup();
  setLegalConsent(null);
});

test('goes on by itself after consent, once per press', async () => {
  getPrivacySettings.mockResolvedValue(settings({ enabled: true }));
  updatePrivacySettings.mockRejectedValue(needsConsent);
  await open();
  await press('Turn on');
  // Nothing that the person has done: a fresh answer, and one that says what was known.
  await consent(false);
  expect(updatePrivacySettings).toHaveBeenCalledTimes(1);

  await consent(true);
  await consent(false);
  expect(updatePrivacySettings).toHaveBeenCalledTimes(2);
  // Refused once more: another change of the status doesn't start it again.
  await consent(true);
  await consent(false);
  expect(updatePrivacySettings).toHaveBeenCalledTimes(2);

  updatePrivacySettings.mockResolvedValue(null);
  await press('Try again');
  expect(updatePrivacySettings).toHaveBeenLastCalledWith('here', { auto_detect: true }, false);
  expect(onClose).toHaveBeenCalledOnce();
});

test('the rights are those in the organisation that is set up', async () => {
  getPrivacySettings.mockResolvedValue(settings({ enabled: false }));
  await open('there');
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Turn on' }).disabled).toBe(true);
  expect(screen.getByText('Only admins of this organization can turn privacy on.')).toBeTruthy();
});

test('who closes it between two switches gets only the first', async () => {
  getPrivacySettings.mockResolvedValue(settings({ enabled: false }));
  let answer = (_: null) => {};
  updatePrivacySettings.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  await open();
  await press('Turn on');
  cleanup();
  await act(async () => answer(null));
  expect(updatePrivacySettings).toHaveBeenCalledTimes(1);
});
