// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { readSetupAction } from '@/lib/readers/setup';
import { setLanguage } from '@/lib/texts/translate';
import { openWorkspace } from '@/store/testing/workspace';
import { SetupActionCard } from './setup-action-card';

afterEach(cleanup);

/** Renders the card again, as when the person reopens the conversation. */
function show(type: string, state = 'pending') {
  cleanup();
  const params = { name: 'press', description: '' };
  const action = readSetupAction({ kind: 'setup_action', type, state, params })!;
  render(<SetupActionCard id={type} channelId="general" action={action} />);
}

test.each(['pending', 'unknown'])(
  'text typed into a card whose state is %s is kept until the card is decided',
  (state) => {
    setLanguage('en');
    openWorkspace();
    show('create_channel', state);
    fireEvent.click(screen.getByRole('button', { name: 'Adjust' }));
    fireEvent.change(screen.getByDisplayValue('press'), { target: { value: 'newsroom' } });
    fireEvent.change(screen.getByLabelText('Description'), { target: { value: 'What others write' } });
    show('create_channel', state);
    expect(screen.getByDisplayValue('newsroom')).toBeTruthy();
    expect(screen.getByDisplayValue('What others write')).toBeTruthy();
    // A decided card empties the kept text, so the pending card that follows starts again from
    // “press”.
    show('create_channel', 'done');
    show('create_channel', state);
    expect(screen.queryByDisplayValue('newsroom')).toBeNull();
  },
);

test('after “Adjust”, the card shows the name that it would send', () => {
  setLanguage('en');
  openWorkspace();
  show('create_channel');
  fireEvent.click(screen.getByRole('button', { name: 'Adjust' }));
  fireEvent.change(screen.getByDisplayValue('press'), { target: { value: 'news' } });
  fireEvent.click(screen.getByRole('button', { name: 'Done' }));
  // `getByText` throws if nothing matches, so this line is the check. The name “news” has to come
  // from the edits, because the action still says “press”.
  screen.getByText('#news');
  show('create_channel', 'done');
});

test.each(['create_channel', 'create_org'])(
  'a %s card that the person has begun to fill in takes no focus when they come back to it',
  (type) => {
    setLanguage('en');
    openWorkspace();
    show(type);
    // The fields of `create_org` are open from the start and have no “Adjust” button.
    if (type !== 'create_org') fireEvent.click(screen.getByRole('button', { name: 'Adjust' }));
    const field = screen.getByDisplayValue('press');
    expect(document.activeElement).toBe(field);
    fireEvent.change(field, { target: { value: 'newsroom' } });
    show(type);
    expect(screen.getByDisplayValue('newsroom')).toBeTruthy();
    // The kept text opens the fields again, but `takesFocus` is false because nobody has opened
    // them since this render. The focus therefore stays on the body.
    expect(document.activeElement).toBe(document.body);
  },
);
