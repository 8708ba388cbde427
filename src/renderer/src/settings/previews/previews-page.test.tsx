// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { emitPageEvent } from '@/lib/page-events';
import type { Preview } from '@/lib/records/previews';
import { setLanguage } from '@/lib/texts/translate';
import { openWorkspace } from '@/store/testing/workspace';
import { PreviewsSettingsPage } from './previews-page';

// Unmounts the page after each test, so that queries on `screen` don't find elements of an earlier
// one.
afterEach(cleanup);

const preview = (id: string, status: Preview['status']): Preview => ({
  id,
  status,
  agent_id: 'a',
  agent_name: 'Ida',
  kind: 'server',
  title: id,
  url: '',
});

test('deletes only previews that the question was about and that are still stopped', async () => {
  setLanguage('en');
  const deletePreview = vi.fn(async () => {});
  // Two of the three have stopped, so the question starts with a count of 2.
  const previews = [preview('old', 'stopped'), preview('again', 'stopped'), preview('busy', 'live')];
  openWorkspace({
    listPreviews: async () => ({ previews, idle_minutes: 120, archive_days: 30 }),
    deletePreview,
  });
  render(<PreviewsSettingsPage />);
  fireEvent.keyDown(await screen.findByRole('button', { name: 'More' }), { key: 'Enter' });
  fireEvent.click(await screen.findByRole('menuitem', { name: 'Delete stopped ones …' }));
  await screen.findByText('Delete 2 stopped previews?');
  // Both changes arrive while the question is open. `busy` has now stopped but wasn't asked about,
  // and `again` was asked about but is running, which leaves only `old`.
  act(() => {
    emitPageEvent('bolm-preview', { type: 'preview.updated', data: preview('busy', 'stopped') });
    emitPageEvent('bolm-preview', { type: 'preview.updated', data: preview('again', 'live') });
  });
  // The count has fallen from 2 to 1, so the title switches to its singular text.
  await screen.findByText('Delete the stopped preview?');
  // The menu item has the same text, but its role is `menuitem`, so this finds the confirm button.
  // The async `act` lets the pending promises and state updates finish before the check.
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Delete stopped ones …' })));
  expect(deletePreview.mock.calls).toEqual([['old']]);
});

test('counts only share links that haven’t expired', async () => {
  setLanguage('en');
  const hour = 3_600_000;
  // The first share expired an hour ago and the second is valid for another hour. `shop` has both
  // and counts 1, while `old` has only the expired one and shows no symbol.
  const shares = [-hour, hour].map((ms) => ({
    id: `${ms}`,
    url: '',
    expires_at: new Date(Date.now() + ms).toISOString(),
  }));
  const previews = [
    { ...preview('shop', 'live'), shares },
    { ...preview('old', 'live'), shares: [shares[0]!] },
  ];
  openWorkspace({ listPreviews: async () => ({ previews, idle_minutes: 120, archive_days: 30 }) });
  render(<PreviewsSettingsPage />);
  await screen.findByRole('img', { name: '1 active share link' });
  expect(screen.getAllByRole('img', { name: /share link/ })).toHaveLength(1);
});

test('doesn’t say how long previews run if the list couldn’t be loaded', async () => {
  setLanguage('en');
  openWorkspace({ listPreviews: () => Promise.reject(new ApiError(500, 'down')) });
  render(<PreviewsSettingsPage />);
  // The introduction is also shown while loading, with assumed limits. Waiting for the retry
  // button makes sure that the failure has been rendered before the text is looked up.
  await screen.findByRole('button', { name: 'Try again' });
  expect(screen.queryByText(/archived after/)).toBeNull();
});
