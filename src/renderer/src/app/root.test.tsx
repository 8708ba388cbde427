// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { enterUnverified } from '@/store/live/connection';
import { holdSession } from '@/store/session/session-end';
import { openWorkspace } from '@/store/testing/workspace';
import { AppRoot } from './root';
import { parseClientPolicy } from './version-policy/client-policy';
import { blockClient } from './version-policy/policy-store';

vi.mock('./load-session', () => ({ loadWorkspaceLayout: async () => () => <p>the work</p> }));
afterEach(cleanup);

test('while the session is held, neither the e-mail gate nor a forced update replaces the workspace', async () => {
  setLanguage('en');
  openWorkspace({ getEmailStatus: () => new Promise(() => {}) });
  await act(async () => void render(<AppRoot />));
  const release = holdSession();
  await act(async () => {
    enterUnverified();
    blockClient(parseClientPolicy({})!);
  });
  expect(screen.getByText('the work')).toBeTruthy();
  await act(async () => release());
  expect(screen.queryByText('the work')).toBeNull();
  expect(screen.getByText('This version is no longer supported')).toBeTruthy();
});
