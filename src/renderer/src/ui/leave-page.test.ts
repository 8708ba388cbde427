// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { openColumnForm } from '@/store/place/column-form';
import { setState } from '@/store/state';
import { leavePage } from './leave-page';
import { onCloseSettings } from './window-events';

test('leaving the page closes the settings before asking about a form behind them', () => {
  const happens = vi.fn();
  setState({ settingsOpen: 'profile' });
  const ends = [
    onCloseSettings(() => happens('settings closed')),
    openColumnForm({ hasEdits: () => true, ask: () => happens('asked') }),
  ];
  // No dialog has to be answered first, so both callbacks have run when this returns.
  leavePage(() => happens('left'));
  // `left` is absent because the form has edits and its `ask` never lets the action continue.
  expect(happens.mock.calls.flat()).toEqual(['settings closed', 'asked']);
  // Ends both registrations, so they don't outlast the test.
  for (const end of ends) end();
});
