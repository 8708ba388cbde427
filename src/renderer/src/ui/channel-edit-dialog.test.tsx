// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { Channel } from '@/lib/records/messages';
import { openWorkspace } from '@/store/testing/workspace';
import { ChannelEditDialog } from './channel-edit-dialog';

// Each test leaves a dialog mounted, and its text boxes would be found by the next test's
// getAllByRole.
afterEach(cleanup);

const channel: Channel = {
  id: 'c',
  kind: 'channel',
  name: 'shop',
  topic: null,
  members: [],
  unread_count: 0,
};

// Both halves open the dialog with the old channel and then pass in the renamed one, as if
// somebody else had saved while it was open.
test('saving one field keeps what somebody else has changed in the other', async () => {
  const updateChannel = vi.fn(async () => channel);
  const renamed = { ...channel, name: 'laden', topic: 'Alles im Laden' };
  openWorkspace({ updateChannel, listChannels: async () => [renamed] }, { channels: [channel] });
  const { rerender } = render(<ChannelEditDialog channel={channel} onClose={() => {}} />);
  rerender(<ChannelEditDialog channel={renamed} onClose={() => {}} />);
  const [, topic] = screen.getAllByRole('textbox');
  fireEvent.change(topic!, { target: { value: 'Neues' } });
  fireEvent.keyDown(topic!, { key: 'Enter' });
  await waitFor(() => expect(updateChannel).toHaveBeenLastCalledWith('c', { topic: 'Neues' }));
  // Without this, the first dialog's boxes would still come first in the next getAllByRole.
  cleanup();

  const { rerender: again } = render(<ChannelEditDialog channel={channel} onClose={() => {}} />);
  again(<ChannelEditDialog channel={renamed} onClose={() => {}} />);
  const field = screen.getAllByRole('textbox')[0]!;
  fireEvent.change(field, { target: { value: 'markt' } });
  fireEvent.keyDown(field, { key: 'Enter' });
  // The name was edited, so the topic sent along must be the other person's, not the null with
  // which the dialog opened.
  const sent = { topic: 'Alles im Laden', name: 'markt' };
  await waitFor(() => expect(updateChannel).toHaveBeenLastCalledWith('c', sent));
});

test('the caret keeps its position when the typed name is corrected', () => {
  render(<ChannelEditDialog channel={channel} onClose={() => {}} />);
  const field = screen.getAllByRole<HTMLInputElement>('textbox')[0]!;
  let caret = 0;
  // At "!" the box holds "neu!shop" with the caret at 4. The part before the caret corrects to
  // "neu", so the caret goes back to 3. The space then becomes a hyphen and moves it to 4.
  for (const key of 'Neu! ') {
    const typed = field.value.slice(0, caret) + key + field.value.slice(caret);
    // When a person types, the caret moves before the input event.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, typed);
    field.setSelectionRange(caret + 1, caret + 1);
    fireEvent.input(field);
    caret = field.selectionStart ?? 0;
  }
  expect([field.value, caret]).toEqual(['neu-shop', 4]);

  const compose = (value: string, isComposing: boolean) => {
    // The prototype's setter bypasses React's own tracking of the value. With a plain assignment,
    // React would see no change and skip onChange.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, value);
    field.dispatchEvent(new InputEvent('input', { bubbles: true, isComposing }));
    return field.value;
  };
  expect(compose('Ni hao', true)).toBe('Ni hao');
  fireEvent.compositionEnd(field);
  expect(field.value).toBe('ni-hao');
});
