// @vitest-environment happy-dom
import { act, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { endRefusedSession, holdSession } from '@/store/session/session-end';
import { setBridge, setState } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { NoticeBar } from './notice-bar';
import '@/ui/texts';
import './event-texts';

test('the notice tells a lost connection from a session that has ended', async () => {
  setLanguage('en');
  openWorkspace({}, { conn: 'live' });
  setBridge(undefined);
  holdSession('edits');
  render(<NoticeBar />);
  await act(async () => setState({ conn: 'offline' }));
  expect(screen.getByRole('status').textContent).toContain('Offline.');
  await act(async () => endRefusedSession());
  expect(screen.getByRole('status').textContent).toContain('Your session has expired.');
});
