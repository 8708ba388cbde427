// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { Channel } from '@/lib/records/messages';
import { ChannelEditDialog } from './channel-edit-dialog';

afterEach(cleanup);

test('a name is written on where the caret stands, though capitals and blanks change', () => {
  const channel: Channel = {
    id: 'c',
    kind: 'channel',
    name: 'shop',
    topic: null,
    members: [],
    unread_count: 0,
  };
  render(<ChannelEditDialog channel={channel} onClose={() => {}} />);
  const field = screen.getAllByRole<HTMLInputElement>('textbox')[0]!;
  let caret = 0;
  for (const key of 'Neu! ') {
    const typed = field.value.slice(0, caret) + key + field.value.slice(caret);
    // Typing moves the caret before anyone hears of it.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, typed);
    field.setSelectionRange(caret + 1, caret + 1);
    fireEvent.input(field);
    caret = field.selectionStart ?? 0;
  }
  expect([field.value, caret]).toEqual(['neu-shop', 4]);
});
