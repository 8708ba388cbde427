// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { SetupAction } from '@/lib/records/setup';
import { setLanguage } from '@/lib/texts/translate';
import { openWorkspace } from '@/store/testing/workspace';
import { SetupActionCard } from './setup-action-card';

afterEach(cleanup);

test('what was typed into a card is there when the person comes back, until it is decided', () => {
  setLanguage('en');
  openWorkspace();
  const show = (state: string) => {
    cleanup();
    const params = { name: 'press', description: '' };
    const action: SetupAction = { kind: 'setup_action', type: 'create_channel', state, params };
    render(<SetupActionCard id="m1" channelId="general" action={action} />);
  };
  show('pending');
  fireEvent.click(screen.getByRole('button', { name: 'Adjust' }));
  fireEvent.change(screen.getByDisplayValue('press'), { target: { value: 'newsroom' } });
  fireEvent.change(screen.getByLabelText('Description'), { target: { value: 'What others write' } });
  show('pending');
  expect(screen.getByDisplayValue('newsroom')).toBeTruthy();
  expect(screen.getByDisplayValue('What others write')).toBeTruthy();
  show('done');
  show('pending');
  expect(screen.queryByDisplayValue('newsroom')).toBeNull();
});
