// @vitest-environment happy-dom
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { Channel } from '@/lib/records/messages';
import { getState } from '@/store/state';
import { channel } from '@/store/testing/service';
import { openWorkspace } from '@/store/testing/workspace';
import { NewChannelDialog } from './new-channel-dialog';

test('a retry opens the channel that the first attempt created without getting a response', async () => {
  // Plays the service's channel list. The store gets a copy, so it doesn't learn of the channel
  // that `createChannel` adds.
  const made: Channel[] = [channel('general')];
  const createChannel = vi.fn(async ({ name }: { name: string }): Promise<Channel> => {
    // Added before the error is thrown, as if the service had done its work and only the response
    // got lost.
    made.push(channel('new', { name }));
    throw new ApiError(0, 'Failed to fetch');
  });
  const listMessages = async () => Object.assign([], { dropped: 0 });
  openWorkspace({ createChannel, listChannels: async () => made, listMessages }, { channels: [...made] });
  const onClose = vi.fn();
  render(<NewChannelDialog onClose={onClose} />);
  const name = screen.getAllByRole('textbox')[0]!;
  fireEvent.change(name, { target: { value: 'Messe' } });
  fireEvent.keyDown(name, { key: 'Enter' });
  await screen.findByRole('alert');
  // The name is unchanged, so the dialog searches the list first and finds the channel with the id
  // "new". That is why `createChannel` is called only once.
  fireEvent.keyDown(name, { key: 'Enter' });
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(getState().activeChannelId).toBe('new');
  expect(createChannel).toHaveBeenCalledTimes(1);
});
