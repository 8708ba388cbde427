// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { Message } from '@/store/records';
import { setApi } from '@/store/state';
import { bodyCardOf } from './body-cards';
import { MessageBody } from './message-body';

// The queries on screen search the whole document, so a card left from an earlier test would be
// found too.
afterEach(cleanup);

/**
 * Gives undefined if there is no card, because the optional access turns null into undefined.
 */
const cardWith = (meta: unknown) =>
  bodyCardOf({ author: { type: 'agent' }, meta } as Message, { answeredInChat: false })?.node;

const draft = { id: 'd', kind: 'new', to: ['a@b.example'], subject: '', text: 'Hallo', status: 'pending' };

test('a mail leaves only after consent, can be tried again, and shows the service’s decision', async () => {
  // Only the first call fails; each later one returns the sent draft.
  const sendMailDraft = vi.fn().mockRejectedValueOnce(new Error('Postfach voll'));
  sendMailDraft.mockResolvedValue({ ...draft, status: 'sent' });
  setApi({ sendMailDraft } as unknown as ApiClient);
  const view = render(cardWith({ mail_draft: draft }));
  // Takes the last button of that name, since the question for consent may add a second one.
  const send = () => fireEvent.click(screen.getAllByRole('button', { name: 'Senden' }).at(-1)!);

  // The first click only asks for consent, and the second one sends.
  send();
  expect(sendMailDraft).not.toHaveBeenCalled();
  send();
  expect((await screen.findByRole('alert')).textContent).toContain('Postfach voll');
  // After the failure consent is needed again, so it takes two more clicks.
  send();
  send();
  await screen.findByText('Gesendet');
  // The card has shown its own result by now, but a new status from outside must replace it.
  view.rerender(cardWith({ mail_draft: { ...draft, status: 'discarded' } }));
  await screen.findByText('Verworfen');
});

// The author is an agent in each case, so a question is refused for its content and not for its
// author.
test.each([
  [{ mail_draft: 'soon' }],
  [{ mail_draft: { to: 'a@b.example' } }],
  [{ question: { question: 'Which?' } }],
  [null],
])('%j carries no card', (meta) => {
  expect(cardWith(meta)).toBeUndefined();
});

test.each([
  [{ tile: { title: 'Wochenumsatz' } }, 'Wochenumsatz'],
  [{ kind: 'hologram' }, 'hologram'],
  [null, 'ohne Text'],
])('a message without text whose card is unknown (%j) still shows', (meta, shown) => {
  // The content is a single space, which must count as no text.
  const message = { id: 'm', author: { type: 'agent' }, content: ' ', meta } as Message;
  const { container } = render(<MessageBody message={message} answeredInChat={false} />);
  expect(container.textContent).toContain(shown);
});
