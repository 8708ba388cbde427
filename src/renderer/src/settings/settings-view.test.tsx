// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { getState, setState } from '@/store/state';
import { closeSettings, openSettings } from '@/ui/window-events';
import { SettingsView } from './settings-view';

afterEach(cleanup);

/**
 * The store outlives a single test, so the context and the preview panel are reset here. With
 * contextOrgId null the person is in the personal context, where the members section is hidden.
 */
function open(section: string | null) {
  setLanguage('en');
  setState({ contextOrgId: null, previewPanelId: null });
  const onClose = vi.fn();
  render(<SettingsView section={section} leaving={false} history={null} onClose={onClose} />);
  return onClose;
}

const enter = (contextOrgId: string | null) => act(() => setState({ contextOrgId }));

test('a missing section is ignored on opening, but one requested later opens as soon as it exists', () => {
  open('members');
  expect(getState().settingsOpen).toBe('account');
  enter('org');
  // The unknown section was dropped when the view was created, so entering the organisation later
  // doesn't bring it back.
  expect(getState().settingsOpen).toBe('account');
  enter(null);
  act(() => openSettings('members'));
  // The request is remembered this time, but the first section stays in view until members is
  // among the shown ones.
  expect(getState().settingsOpen).toBe('account');
  enter('org');
  expect(getState().settingsOpen).toBe('members');
});

test('Escape in a field that handles the key itself leaves the settings open', () => {
  const onClose = open(null);
  const field = screen.getByRole('region', { name: 'Settings' }).appendChild(document.createElement('input'));
  field.dataset.escape = 'closes';
  fireEvent.keyDown(field, { key: 'Escape' });
  expect(onClose).not.toHaveBeenCalled();
  // The same key on the same field now closes the settings, which proves that only the data
  // attribute held it back.
  delete field.dataset.escape;
  fireEvent.keyDown(field, { key: 'Escape' });
  expect(onClose).toHaveBeenCalled();
});

test('Escape closes the preview beside the settings first', () => {
  const onClose = open(null);
  act(() => setState({ previewPanelId: 'page' }));
  expect(document.documentElement.dataset.settingsSide).toBe('preview');
  fireEvent.keyDown(document.body, { key: 'Escape' });
  // The first Escape is used up by the panel and puts the focus on the current navigation item,
  // here Profile.
  expect([getState().previewPanelId, onClose.mock.calls.length]).toEqual([null, 0]);
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Profile' }));
  fireEvent.keyDown(document.body, { key: 'Escape' });
  act(closeSettings);
  expect(onClose).toHaveBeenCalled();
});
