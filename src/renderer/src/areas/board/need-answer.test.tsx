// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { BoardCard } from '@/lib/records/board';
import { setLanguage } from '@/lib/texts/translate';
import { settleSent } from '@/store/conversations/open-sends';
import { setState } from '@/store/state';
import { channel, TestService } from '@/store/testing/service';
import { BoardNeedAnswer } from './need-answer';

// Removes the rendered field after each case, so getByRole finds exactly one textbox in the next.
afterEach(cleanup);

// In the first case the retry has to go through sending again. In the second, the message turns up
// before the retry, which must then count as answered without another send.
test.each([
  ['', false],
  [' after the message has arrived', true],
])('a retried answer whose response got lost is not sent twice%s', async (_, turnsUp) => {
  setLanguage('en');
  const service = new TestService();
  const { created_at } = service.write();
  setState({ channels: [channel('general', { last_message_at: created_at })] });
  const card = { id: 'c', title: 'Samples', place: { channel_id: 'general' } } as BoardCard;
  const answered = vi.fn();
  render(
    <BoardNeedAnswer card={card} need={{ id: 'n', text: 'Which ones?' } as never} onAnswered={answered} />,
  );
  const field = screen.getByRole('textbox');
  fireEvent.change(field, { target: { value: 'The blue ones' } });
  // Must be set up before Enter is pressed, or the request would pass without being held.
  const lost = service.hold('postMessage');
  fireEvent.keyDown(field, { key: 'Enter' });
  (await lost).fail(0);
  // The field is disabled while sending, so this waits until the failed attempt is over and a
  // second Enter can count.
  await waitFor(() => expect(field).toHaveProperty('disabled', false));
  // The retry compares the text with the lost message, so it must still be there unchanged.
  expect(field).toHaveProperty('value', 'The blue ones');
  if (turnsUp) act(() => settleSent(service.messages.at(-1)!));
  fireEvent.keyDown(field, { key: 'Enter' });
  await waitFor(() => expect(answered).toHaveBeenCalled());
  // Counts the messages of both attempts at the service, not what the field shows.
  expect(service.messages.filter(({ content }) => content === 'The blue ones')).toHaveLength(1);
});
