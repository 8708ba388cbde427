// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { enterUnverified } from '@/store/live/connection';
import { holdSession } from '@/store/session/session-end';
import { openWorkspace } from '@/store/testing/workspace';
import { AppRoot } from './root';
import { parseClientPolicy } from './version-policy/client-policy';
import { blockClient, identifyClient } from './version-policy/policy-store';

// Replaces the lazily loaded parts with plain texts, so the test sees only which screen the root
// chooses.
vi.mock('./load-session', () => ({
  loadWorkspaceLayout: async () => () => <p>the work</p>,
  loadSessionWork: async () => ({
    importEmailGate: async () => ({ EmailVerificationGate: () => <p>the gate</p> }),
  }),
}));
afterEach(cleanup);

const UPDATE = 'This version is no longer supported';

// The last two columns are what is on the screen while the hold lasts, first with an unverified
// address, then with a blocked version.
test.each([
  ['wait for something that can’t be shown again', 'page', 'the work', 'the work'],
  ['don’t wait for unsaved edits', 'edits', 'the gate', UPDATE],
] as const)('the e-mail gate and a forced update %s', async (_, kind, unverified, outdated) => {
  setLanguage('en');
  // The status request never settles, so no answer can interfere with the steps below.
  openWorkspace({ getEmailStatus: () => new Promise(() => {}) });
  identifyClient('mac', '1.0.0');
  await act(async () => void render(<AppRoot />));
  const release = holdSession(kind);
  await act(async () => enterUnverified());
  expect(screen.getByText(unverified)).toBeTruthy();
  await act(async () => blockClient(parseClientPolicy({})!));
  expect(screen.getByText(outdated)).toBeTruthy();
  await act(async () => release());
  // Once released, both cases end alike: the update screen wins over the gate, although the
  // address is still unverified.
  expect(screen.queryByText('the work')).toBeNull();
  expect(screen.getByText(UPDATE)).toBeTruthy();
});
