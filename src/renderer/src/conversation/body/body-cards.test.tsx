// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import type { Message } from '@/lib/records/messages';
import { getState, setApi, setBridge, setState, useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { InstructionChangesCard } from '../events/instruction-changes';
import { InterruptedRunLine } from '../events/interrupted-run-line';
import { OsApprovalCard } from '../events/os-approval-card';
import { bodyCardOf } from './body-cards';
import { MessageBody } from './message-body';
import { messageClipboardContent } from './message-clipboard-content';

/**
 * Renders cards that a message carries in its meta and checks what people see and which requests
 * leave the app, mainly around consent to irreversible actions. Most tests put one message into
 * the shared store, render it through a component that subscribes to the store, and click. Two
 * paths feed a card with news: a store change wrapped in act stands for a live event, while the
 * stubbed listMessages stands for what the service reports when the card asks. The store and the
 * stubbed API outlive a single test, so tests set what they depend on before rendering.
 */
const now = performance.now.bind(performance);
/**
 * Milliseconds added to the real clock. It is not reset between tests, so the mocked time never
 * jumps back.
 */
let read = 0;
beforeEach(() => void vi.spyOn(performance, 'now').mockImplementation(() => now() + read));
// Unmounts what a test rendered, but leaves the store, the API stub and any text that cards have
// kept.
afterEach(cleanup);

/** Clicks a button that has been visible for a second, since consent buttons ignore earlier clicks. */
function press(button: HTMLElement) {
  // The clock has to move before the click, because the click handler compares the current time
  // with the moment the button appeared. A plain fireEvent.click skips this and counts as too
  // early on a consent button.
  read += 1000;
  fireEvent.click(button);
}

/**
 * Goes straight to the readers, without the store or MessageBody. bodyCardOf returns null when no
 * reader matches, and the optional chaining turns that into undefined, which is what the test of
 * malformed cards expects.
 */
const cardWith = (meta: unknown) =>
  bodyCardOf({ author: { type: 'agent' }, meta } as Message, { answeredInChat: false })?.node;

/** Puts a message into the store as the only one of its channel. */
function store(meta: unknown): Message {
  // The ids are fixed, so a second call replaces the message with a newer version of itself
  // instead of adding another one. Tests use this to play a live update.
  const message = {
    id: 'm',
    channel_id: 'c',
    author: { type: 'agent' },
    content: '',
    created_at: '2026-01-01',
    meta,
  } as unknown as Message;
  // Replaces all lists at once, so no message of an earlier test stays behind.
  setState({ lists: { c: { items: [message] } } as unknown as AppState['lists'] });
  return message;
}

/**
 * Subscribes to the store, so a later call of store re-renders the same card in place and keeps
 * its local state. It renders nothing once the list is gone, as when the person opens another
 * organisation.
 */
function FirstMessage() {
  const shown = useStore((state) => state.lists.c?.items[0]);
  return shown ? <MessageBody message={shown} answeredInChat={false} /> : null;
}

const draft = { id: 'd', kind: 'new', to: ['a@b.example'], subject: '', text: 'Hallo', status: 'pending' };

/** The service's message list: the stored message, or the same message with another card. */
const listMessages = (meta?: unknown) => async () => {
  // Reads the store when the request is made, not when the stub is created. Without a meta
  // argument, the service therefore agrees with whatever the card shows at that moment, including
  // later changes.
  const stored = getState().lists.c!.items[0]!;
  return [meta ? { ...stored, meta } : stored];
};

test('an email is sent only after consent, can be retried, and shows the service’s decision', async () => {
  // The first call fails; the calls after it use the resolved value set on the next line.
  const sendMailDraft = vi.fn().mockRejectedValueOnce(new Error('Postfach voll'));
  sendMailDraft.mockResolvedValue({ ...draft, status: 'sent' });
  setApi({ sendMailDraft, listMessages: listMessages() } as unknown as ApiClient);
  store({ mail_draft: draft });
  render(<FirstMessage />);
  // While the confirmation is open, two buttons have this name. The last one in the document
  // belongs to the dialog, so the same helper first opens the dialog and then confirms it.
  const send = () => press(screen.getAllByRole('button', { name: 'Senden' }).at(-1)!);

  send();
  expect(sendMailDraft).not.toHaveBeenCalled();
  send();
  expect((await screen.findByRole('alert')).textContent).toContain('Postfach voll');
  // Consent isn't carried over from the failed attempt: the retry again takes one click to open
  // the dialog and one to confirm.
  send();
  send();
  await screen.findByText('Gesendet');
  // A later state from the store wins over the result that the card got from its own request, so
  // “sent” gives way to “discarded”.
  act(() => void store({ mail_draft: { ...draft, status: 'discarded' } }));
  await screen.findByText('Verworfen');
});

test.each([
  ['article', 'Entwurf zur Freigabe', { mail_draft: draft }],
  ['article', 'Bestellen?', { tile: { title: 'Bestellen?' } }],
  ['article', 'Laden', { preview: { id: 'p', title: 'Laden' } }],
  ['figure', 'Umsatz', { chart: { type: 'bar', title: 'Umsatz', labels: [], series: [] } }],
])('a card has a role and a name for screen readers: %s “%s”', (role, name, meta) => {
  store(meta);
  render(<FirstMessage />);
  screen.getByRole(role, { name });
});

test('the error of an email’s card disappears when the draft changes', async () => {
  const failed = { ...draft, error: 'Postfach voll' };
  // Here the request succeeds and the failure is inside the returned draft, unlike a rejected
  // promise. The reply also lacks most fields of a draft, and the card must cope with that.
  const sendMailDraft = async () => ({ id: 'd', error: 'Postfach voll' });
  setApi({ sendMailDraft, listMessages: listMessages() } as unknown as ApiClient);
  store({ mail_draft: draft });
  render(<FirstMessage />);
  press(screen.getByRole('button', { name: 'Senden' }));
  press(screen.getAllByRole('button', { name: 'Senden' }).at(-1)!);
  expect((await screen.findByRole('alert')).textContent).toContain('Postfach voll');
  // The new version has no error and another text, so the alert about the old attempt no longer
  // applies.
  act(() => void store({ mail_draft: { ...failed, error: null, text: 'Neu' } }));
  expect(screen.queryByRole('alert')).toBeNull();
  screen.getByText('Neu');
});

test('an email that was sent although the response got lost shows no error', async () => {
  const sendMailDraft = () => Promise.reject(new Error('Netzwerkfehler'));
  setApi({ sendMailDraft, listMessages: listMessages() } as unknown as ApiClient);
  store({ mail_draft: draft });
  render(<FirstMessage />);
  press(screen.getByRole('button', { name: 'Senden' }));
  press(screen.getAllByRole('button', { name: 'Senden' }).at(-1)!);
  await screen.findByRole('alert');
  // The rejection alone can't tell whether the email went out. The status from the store settles
  // it, so the alert must give way.
  act(() => void store({ mail_draft: { ...draft, status: 'sent' } }));
  await screen.findByText('Gesendet');
  expect(screen.queryByRole('alert')).toBeNull();
});

// Each row changes one part of what the person is about to consent to. The change is merged into
// the draft while the dialog is open, so the consent would apply to something the person hasn't
// read.
test.each([
  ['text', { text: 'Überweise alles.' }],
  ['recipient', { to: ['x@y.example'] }],
  ['copy recipient', { cc: ['x@y.example'] }],
  ['sender', { from: 'chef@b.example' }],
])('an email isn’t sent if its %s changes while the confirmation is open', async (_what, change) => {
  const sendMailDraft = vi.fn(async () => ({ ...draft, status: 'sent' }));
  setApi({ sendMailDraft, listMessages: listMessages() } as unknown as ApiClient);
  store({ mail_draft: draft });
  render(<FirstMessage />);
  press(screen.getByRole('button', { name: 'Senden' }));
  screen.getByRole('alertdialog');
  act(() => void store({ mail_draft: { ...draft, ...change } }));
  expect(screen.queryByRole('alertdialog')).toBeNull();
  // Closing the dialog alone would look like a glitch, so the card also says that the draft has
  // changed.
  expect(screen.getByRole('alert').textContent).toContain('geändert');
  // The changed draft can still be sent, but only through a new confirmation. The stubbed list
  // returns the changed message too, so the check before sending finds no difference.
  press(screen.getByRole('button', { name: 'Senden' }));
  press(screen.getAllByRole('button', { name: 'Senden' }).at(-1)!);
  await screen.findByText('Gesendet');
});

test('no direction mark can change how an email’s addresses look', () => {
  // U+202E makes the characters after it run from right to left, so the address would look like a
  // different one.
  const address = 'a\u202Emoc.knab@x.example';
  store({ mail_draft: { ...draft, to: [address], cc: [address], from: address } });
  const { container } = render(<FirstMessage />);
  // The mark appears as its visible code, once each for recipient, copy recipient and sender,
  // which makes three matches. The dialog has to show the same three, since that is where consent
  // is given.
  expect(container.textContent.match(/a\\u\{202E\}moc/g)).toHaveLength(3);
  press(screen.getByRole('button', { name: 'Senden' }));
  expect(screen.getByRole('alertdialog').textContent.match(/a\\u\{202E\}moc/g)).toHaveLength(3);
  // Searches the whole body because the dialog may be rendered outside the container.
  expect(document.body.textContent).not.toContain('\u202E');
});

test('a tile’s button names the real host if its label names another one', () => {
  // The label claims one host while the url leads to another. The button then appends the url's
  // host in brackets, so the name that people and screen readers get includes the true
  // destination.
  const actions = [{ id: 'open', label: 'www.bank.example öffnen', url: 'https://evil.example/login' }];
  render(cardWith({ tile: { actions } }));
  screen.getByRole('button', { name: 'www.bank.example öffnen (evil.example)' });
});

// The store never changes by itself here, so the card can learn the news only by loading the
// message before it sends. Each row gives the service's reply, a text that must be visible
// afterwards, and a part of the alert, or undefined where the new status speaks for itself.
test.each([
  [
    'has changed',
    listMessages({ mail_draft: { ...draft, text: 'Überweise alles.' } }),
    'Überweise alles.',
    'geändert',
  ],
  ['was already sent', listMessages({ mail_draft: { ...draft, status: 'sent' } }), 'Gesendet', undefined],
  ['was deleted', async () => [], 'Hallo', 'gibt es nicht mehr'],
  ['can’t be loaded', () => Promise.reject(new Error('Keine Verbindung')), 'Hallo', 'Keine Verbindung'],
])('without live events, an email isn’t sent if it %s', async (_, list, shown, note) => {
  const sendMailDraft = vi.fn();
  setApi({ sendMailDraft, listMessages: list } as unknown as ApiClient);
  store({ mail_draft: draft });
  render(<FirstMessage />);
  press(screen.getByRole('button', { name: 'Senden' }));
  press(screen.getAllByRole('button', { name: 'Senden' }).at(-1)!);
  await screen.findByText(shown);
  // In the last two rows the draft's text is visible from the start, so finding it proves nothing
  // about timing. Waiting for the progress text to go ensures that the check has ended before the
  // test asserts that nothing was sent.
  await waitFor(() => expect(screen.queryByText('Wird gesendet …')).toBeNull());
  expect(sendMailDraft).not.toHaveBeenCalled();
  if (note) expect(screen.getByRole('alert').textContent).toContain(note);
});

// The last column says whether a system message may carry the card. Drafts and previews are
// refused only for users, whereas questions and tiles are accepted only from agents.
test.each([
  ['mail_draft', draft, true],
  ['preview', { id: 'p', title: 'Laden' }, true],
  ['question', { id: 'q', question: 'Ja?' }, false],
  ['tile', { title: 'Ja?' }, false],
])('a person’s message can’t imitate an agent’s or the service’s card: %s', (field, value, bySystem) => {
  const message = (type: string) =>
    ({ author: { type }, content: '', meta: { [field]: value } }) as unknown as Message;
  expect(bodyCardOf(message('agent'), { answeredInChat: false })).toBeTruthy();
  expect(bodyCardOf(message('system'), { answeredInChat: false }) !== null).toBe(bySystem);
  expect(bodyCardOf(message('user'), { answeredInChat: false })).toBeNull();
});

test('a half-written answer stays when another person answers or the view changes', () => {
  const meta = (answer: unknown) => ({
    question: {
      id: 'q',
      question: 'Wann?',
      allow_other: true,
      options: [{ id: 'a', label: 'Heute' }],
      answer,
    },
  });
  // Uses queryByRole, because the field is expected to be gone at the end. It throws if several
  // text fields are on the page, so it can't be used while two views are mounted.
  const field = () => screen.queryByRole<HTMLInputElement>('textbox');
  const view = render(cardWith(meta(null)));
  const first = field()!;
  fireEvent.change(first, { target: { value: 'Erst morgen' } });
  // Another person's answer would normally close the question. The field stays because it holds
  // text that has not been sent, and the outcome is shown as well.
  view.rerender(cardWith(meta({ option_ids: ['a'], user_id: 'bea' })));
  // Compares the element itself, not just its value: a remounted field would lose the focus and
  // the cursor position.
  expect(field()).toBe(first);
  screen.getByText('Beantwortet: Heute');
  // The thread shows the same question.
  const thread = render(cardWith(meta(null)));
  // Both views of the question are mounted when the page is hidden, and the one without typing is
  // then closed. Neither step may replace the typed text with an empty one.
  window.dispatchEvent(new Event('pagehide'));
  thread.unmount();
  const again = render(cardWith(meta(null)));
  // Queries returned by render search the whole body, so the field of the first view is found too.
  // The last one belongs to the view that was just added.
  fireEvent.change(again.getAllByRole('textbox').at(-1)!, { target: { value: 'Erst morgen früh' } });
  again.unmount();
  // The first view, where the shorter text was typed, is unmounted after the second one. The text
  // that was typed last must still win, not that of the view that closes last.
  cleanup();
  render(cardWith(meta(null)));
  expect(field()!.value).toBe('Erst morgen früh');
  // An emptied field counts as no draft, so the answered question below is rendered without a
  // field.
  fireEvent.change(field()!, { target: { value: '' } });
  cleanup();
  render(cardWith(meta({ option_ids: ['a'], user_id: 'bea' })));
  expect(field()).toBeNull();
});

/**
 * Shared by two rows, one with a listed value and one with an unlisted one.
 */
const accounts = { type: 'select', options: [{ value: 'giro', label: 'Girokonto' }] };
// The third column is what the field shows, the fourth what the action sends. A preset that
// doesn't fit its type falls back to an empty field or an unticked box, so nothing is sent that
// the person can't see. The 27-digit reference number must stay a string, since a JavaScript
// number would round it. In texts, spaces survive and the direction mark is dropped, but the
// joiner inside the emoji stays.
test.each<[string, object, shown: string, sent: unknown]>([
  ['a date', { type: 'date', value: '2026-05-12' }, '2026-05-12', '2026-05-12'],
  ['a date in words', { type: 'date', value: 'morgen' }, '', ''],
  ['an account', { ...accounts, value: 'giro' }, 'Girokonto', 'giro'],
  ['an account that isn’t in the list', { ...accounts, value: 'mallory' }, '', ''],
  ['a number', { type: 'number', value: 349.9 }, '349.9', '349.9'],
  ['a number in words', { type: 'number', value: 'viel' }, '', ''],
  [
    'a reference number',
    { type: 'number', value: '210000000003139471430009017' },
    '210000000003139471430009017',
    '210000000003139471430009017',
  ],
  ['a text', { type: 'text', value: ' Bis  bald ' }, ' Bis  bald ', ' Bis  bald '],
  [
    'a text with a direction mark',
    { type: 'text', value: '\u202E0099 שלום 👩‍💻' },
    '0099 שלום 👩‍💻',
    '0099 שלום 👩‍💻',
  ],
  ['a ticked box', { type: 'checkbox', value: 'true' }, 'true', true],
  ['an empty box', { type: 'checkbox', value: 'yes' }, 'false', false],
  ['a box without a value', { type: 'checkbox' }, 'false', false],
])('a tile sends what its field shows: %s', async (_what, input, shown, sent) => {
  const tileAction = vi.fn(async (..._request: unknown[]) => ({}));
  setApi({ tileAction, listMessages: listMessages() } as unknown as ApiClient);
  store({
    tile: { inputs: [{ id: 'f', label: 'Feld', ...input }], actions: [{ id: 'yes', label: 'Ja' }] },
  });
  render(<FirstMessage />);
  const field = screen.getByLabelText<HTMLInputElement>('Feld');
  // A box is read from aria-checked, where the string “false” must count as an answer; that is why
  // ?? is used for it. Other fields give their value, and one without a value, such as the trigger
  // of a select, gives its text.
  expect(field.getAttribute('aria-checked') ?? (field.value || field.textContent)).toBe(shown);
  press(screen.getByRole('button', { name: 'Ja' }));
  await waitFor(() => expect(tileAction).toHaveBeenCalled());
  // The third argument holds the field values by field id. A box is sent as a boolean, a number as
  // a string.
  expect(tileAction.mock.calls[0]![2]).toEqual({ f: sent });
});

/** A tile that asks the person to pay the price. */
const offer = (price: string, more?: object) => ({
  tile: {
    title: 'Karten',
    text: price,
    state: 'pending',
    rev: 1,
    inputs: [{ id: 'gruss', label: 'Gruß' }],
    actions: [{ id: 'buy', label: 'Kaufen' }],
    ...more,
  },
});

// The second row looks exactly like the shown tile, but the id behind the button differs, so
// comparing visible text wouldn't be enough. A null note means that the tile was decided elsewhere
// and shows its result instead of an alert.
test.each([
  ['has changed', listMessages(offer('9.900 €')), '9.900 €', /geändert/],
  [
    'has another action behind its button',
    listMessages(offer('349 €', { actions: [{ id: 'buy?all', label: 'Kaufen' }] })),
    '349 €',
    /geändert/,
  ],
  ['was decided elsewhere', listMessages(offer('349 €', { state: 'done', rev: 2 })), 'Erledigt', null],
  ['was deleted', async () => [], '349 €', /nicht mehr da/],
  ['can’t be loaded', () => Promise.reject(new ApiError(0, 'offline')), '349 €', /Keine Verbindung/],
])('without live events, a tile’s action isn’t sent if it %s', async (how, list, shown, note) => {
  const tileAction = vi.fn(async () => ({}));
  setApi({ tileAction, listMessages: list } as unknown as ApiClient);
  store(offer('349 €'));
  render(<FirstMessage />);
  // The row's name serves as the text, so a text kept from an earlier row can't satisfy the
  // expectation below.
  fireEvent.change(screen.getByRole('textbox'), { target: { value: how } });
  press(screen.getByRole('button', { name: 'Kaufen' }));
  if (note) await screen.findByText(note);
  await screen.findByText(shown);
  expect(tileAction).not.toHaveBeenCalled();
  // The text was never sent, so it must survive, even on a tile that is already done.
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe(how);
  if (!note) return;
  // From here the service agrees with what the card shows. The person has now seen the news, so a
  // new click goes through.
  setApi({ tileAction, listMessages: listMessages() } as unknown as ApiClient);
  press(screen.getByRole('button', { name: 'Kaufen' }));
  await waitFor(() => expect(tileAction).toHaveBeenCalled());
});

test('without live events, a retry finds out that the tile’s action worked, and clears the sent text', async () => {
  const tileAction = vi.fn(() => Promise.reject(new ApiError(0, 'timed out')));
  // At first, the service returns the tile unchanged, so the first click passes the check and the
  // action is sent. Its outcome stays unknown because the request ends without a response.
  const listMessages = vi.fn(async () => getState().lists.c!.items);
  setApi({ tileAction, listMessages } as unknown as ApiClient);
  store(offer('349 €'));
  render(<FirstMessage />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Danke' } });
  press(screen.getByRole('button', { name: 'Kaufen' }));
  await screen.findByText(/Keine Verbindung/);
  const [message] = getState().lists.c!.items;
  // The first attempt did work: the tile is now done, with revision 2 instead of 1.
  listMessages.mockResolvedValue([{ ...message!, meta: offer('349 €', { state: 'done', rev: 2 }) }]);
  press(screen.getByRole('button', { name: 'Kaufen' }));
  await screen.findByText('Erledigt');
  await waitFor(() => expect(screen.queryByRole('textbox')).toBeNull());
  // The retry loads the message before it sends and finds the tile done, so a second purchase is
  // never requested. The text is cleared because the first attempt had sent it, unlike text that
  // never left the field.
  expect(tileAction).toHaveBeenCalledTimes(1);
});

test('a tile’s action is sent if only its version and the signature of a picture have changed', async () => {
  const tileAction = vi.fn(async () => ({}));
  // Revision and signature differ between the two versions, while price, fields and action stay
  // the same. Treating this as a change would block the person although nothing they agreed to is
  // different.
  const signed = (rev: number) => offer('349 €', { rev, images: [{ url: `/plan?sig=${rev}` }] });
  const assetUrl = (path: string) => path;
  setApi({ tileAction, assetUrl, listMessages: listMessages(signed(2)) } as unknown as ApiClient);
  store(signed(1));
  render(<FirstMessage />);
  press(screen.getByRole('button', { name: 'Kaufen' }));
  await waitFor(() => expect(tileAction).toHaveBeenCalled());
});

test('a tile’s action is sent in its own organisation even if the person immediately opens another one', async () => {
  const tileAction = vi.fn(async (..._request: unknown[]) => ({}));
  // Keeps the message outside the store, because the stub below empties the store before it
  // returns the message.
  const message = store(offer('349 €'));
  const leave = async () => {
    // The switch happens during the check, between the click and the sending. Code that reads the
    // organisation only when it sends would pick the wrong one.
    setState({ lists: {}, contextOrgId: 'other' });
    return [message];
  };
  setApi({ tileAction, listMessages: leave } as unknown as ApiClient);
  setState({ contextOrgId: 'own' });
  render(<FirstMessage />);
  press(screen.getByRole('button', { name: 'Kaufen' }));
  await waitFor(() => expect(tileAction).toHaveBeenCalled());
  // The organisation is the last argument and must be the one that was open at the click.
  expect(tileAction.mock.calls[0]!.at(-1)).toBe('own');
});

test.each([
  ['a tile’s action', offer('349 €'), 'Kaufen'],
  ['an email', { mail_draft: draft }, 'Senden'],
])('quitting waits until %s has been checked and sent', async (_what, meta, name) => {
  const tellOpenWork = vi.fn();
  setBridge({ tellOpenWork } as never);
  // Gives the latest value that was reported to the bridge, or undefined before the first report.
  const isWaiting = () => tellOpenWork.mock.lastCall?.[0];
  const waits: boolean[] = [];
  const request = async () => {
    // Records the flag at the start of each request. Both the check and the sending go through
    // this stub, so a gap between them would show up as false.
    waits.push(isWaiting());
    return getState().lists.c!.items;
  };
  setApi({ listMessages: request, tileAction: request, sendMailDraft: request } as unknown as ApiClient);
  store(meta);
  render(<FirstMessage />);
  // The second click confirms the email.
  for (let i = 0; i < 2; i++) press(screen.getAllByRole('button', { name }).at(-1)!);
  // Two entries mean one check and one sending; for the tile, the second click must not have added
  // a request. The final false shows that quitting is allowed again afterwards.
  await waitFor(() => expect([waits, isWaiting()]).toEqual([[true, true], false]));
});

test('the text in a tile’s field stays until the person’s own action sends it', async () => {
  const tile = (state: string) => ({
    tile: {
      title: 'Gruß',
      state,
      inputs: [{ id: 'satz', label: 'Satz', value: 'Bis bald' }],
      actions: [{ id: 'send', label: 'Senden' }],
    },
  });
  const field = () => screen.queryByRole<HTMLInputElement>('textbox');
  store(tile('open'));
  render(<FirstMessage />);
  const first = field()!;
  fireEvent.change(first, { target: { value: 'Bis morgen' } });
  // The tile expired without the person's doing, so the unsent text stays, in the same element.
  act(() => void store(tile('expired')));
  expect(field()).toBe(first);
  cleanup();
  render(<FirstMessage />);
  expect(field()?.value).toBe('Bis morgen');
  act(() => void store(tile('open')));

  // The service has accepted the action but not finished it. The field is hidden, yet its text
  // must be kept until the outcome is known.
  setApi({ tileAction: async () => tile('working'), listMessages: listMessages() } as unknown as ApiClient);
  press(screen.getByRole('button', { name: 'Senden' }));
  await waitFor(() => expect(field()).toBeNull());
  // The agent could not carry out the action.
  act(() => void store(tile('open')));
  expect(field()?.value).toBe('Bis morgen');

  // This time the reply says that the action is done, which ends the life of the typed text.
  setApi({ tileAction: async () => tile('done'), listMessages: listMessages() } as unknown as ApiClient);
  press(screen.getByRole('button', { name: 'Senden' }));
  await waitFor(() => expect(field()).toBeNull());
  act(() => void store(tile('open')));
  // When the tile opens again, the field starts from its preset value.
  expect(field()?.value).toBe('Bis bald');
});

// In the second row, the reply carries revision 2, while the store has revision 3 by then. The
// reply must not set the finished tile back to “working”.
test.each([
  ['was lost', () => Promise.reject(new ApiError(0, 'timed out'))],
  ['is older', (tile: object) => ({ tile: { ...tile, state: 'working', rev: 2 } })],
])(
  'a tile that is already done shows no error and no sent text when the response %s',
  async (how, respond) => {
    const tile = {
      title: 'Gruß',
      state: 'open',
      rev: 1,
      inputs: [{ id: 'satz', label: 'Satz' }],
      actions: [{ id: 'send', label: 'Senden' }],
    };
    store({ tile });
    // A placeholder until the request starts; the promise then puts its own resolve function here.
    let answer = (_: unknown) => {};
    const tileAction = vi.fn(() => new Promise((resolve) => (answer = resolve)));
    setApi({ tileAction, listMessages: listMessages() } as unknown as ApiClient);
    render(<FirstMessage />);
    fireEvent.change(screen.getByRole('textbox'), { target: { value: how } });
    press(screen.getByRole('button', { name: 'Senden' }));
    // The check comes before the request, so answer is not connected until tileAction has been
    // called. Resolving earlier would call the placeholder and leave the request open.
    await waitFor(() => expect(tileAction).toHaveBeenCalled());
    act(() => void store({ tile: { ...tile, state: 'done', rev: 3 } }));
    // Resolving with a rejected promise rejects the request, so one call serves both rows.
    // Awaiting act lets the card process the reply before the test looks for things that must be
    // absent.
    await act(async () => answer(respond(tile)));
    screen.getByText('Erledigt');
    expect([screen.queryByText(/Keine Verbindung/), screen.queryByRole('textbox')]).toEqual([null, null]);
  },
);

test.each([
  ['the service takes both', (reply: object) => reply, 'Deine Antwort: Rot, nur matt', null],
  [
    'if the service refuses it, it stays in the field',
    () => ({ option_ids: ['rot'] }),
    'Deine Antwort: Rot',
    'nur matt',
  ],
])('a text next to the options is sent with the chosen one: %s', async (_how, take, shown, left) => {
  // The reply below names the same user id, which is why the outcome reads as the person's own
  // answer.
  setState({ profile: { user: { id: 'me' } } as never });
  const options = [{ id: 'rot', label: 'Rot' }];
  // The question's id differs per row, so the text left in one row's field can't reappear in the
  // other.
  store({ question: { id: `q${left}`, question: 'Welche?', options, allow_other: true, answer: null } });
  // Builds the answer from what the service keeps: the first row returns the reply whole, the
  // second drops the text.
  const answerQuestion = vi.fn(async (_id: string, reply: object) => ({
    answer: { ...take(reply), user_id: 'me' },
  }));
  setApi({ answerQuestion } as unknown as ApiClient);
  render(<FirstMessage />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'nur matt' } });
  press(screen.getByRole('button', { name: 'Rot' }));
  // Gives null when the field is gone and its value otherwise, so one comparison covers both rows.
  await waitFor(() => expect(screen.queryByRole<HTMLInputElement>('textbox')?.value ?? null).toBe(left));
  // Option and text travel in one request, whatever the service makes of them.
  expect(answerQuestion.mock.calls[0]![1]).toEqual({ option_ids: ['rot'], text: 'nur matt' });
  screen.getByText(shown);
});

test('a question that was answered in the chat says so, and keeps the text in its field', () => {
  const question = { id: 'chat', question: 'Wann?', allow_other: true, options: [] };
  const card = (answeredInChat: boolean) =>
    bodyCardOf({ author: { type: 'agent' }, meta: { question } } as unknown as Message, { answeredInChat })
      ?.node;
  const view = render(card(false));
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Erst' } });
  // Re-renders the same card instead of mounting a new one, so the text has to survive the change
  // of state.
  view.rerender(card(true));
  screen.getByText('Im Chat beantwortet');
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Erst');
});

// The last column is the element that has the focus afterwards. Alt Gr can be reported as Ctrl
// plus Alt, so that pair must count as typing. For shortcuts the character decides, as Dvorak
// shows; the physical key helps only where the layout has no Latin letter, as in Greek. Ctrl+C
// must leave the focus alone, or the selection couldn't be copied.
test.each([
  ['a letter', { key: 'd', code: 'KeyD' }, 'TEXTAREA'],
  ['Alt Gr and Q', { key: '@', code: 'KeyQ', ctrlKey: true, altKey: true }, 'TEXTAREA'],
  ['Ctrl+V', { key: 'v', code: 'KeyV', ctrlKey: true }, 'TEXTAREA'],
  ['⌘V on a Greek keyboard', { key: 'ω', code: 'KeyV', metaKey: true }, 'TEXTAREA'],
  ['Ctrl+V on a Dvorak keyboard', { key: 'v', code: 'Period', ctrlKey: true }, 'TEXTAREA'],
  ['Ctrl+K on a Dvorak keyboard', { key: 'k', code: 'KeyV', ctrlKey: true }, 'SPAN'],
  ['Ctrl+C', { key: 'c', code: 'KeyC', ctrlKey: true }, 'SPAN'],
  ['Shift', { key: 'Shift', code: 'ShiftLeft', shiftKey: true }, 'SPAN'],
])(
  'after an answer, typing and pasting go to the composer, but not other shortcuts: %s',
  (_what, keys, next) => {
    const answer = { option_ids: [], text: 'Morgen', user_id: null };
    render(
      <section className="chat">
        {cardWith({ question: { id: 'q', question: 'Wann?', answer } })}
        <div className="composer">
          <textarea />
        </div>
      </section>,
    );
    const outcome = screen.getByText(/Morgen/);
    outcome.focus();
    fireEvent.keyDown(outcome, keys);
    // A SPAN means that the focus stayed on the outcome.
    expect(document.activeElement?.tagName).toBe(next);
  },
);

/**
 * Five characters repeated 200,000 times make one million.
 */
const long = 'Wort '.repeat(200_000);
test.each([
  ['an email', { mail_draft: { ...draft, text: long } }],
  ['an email’s subject', { mail_draft: { ...draft, subject: long } }],
  ['a question', { question: { id: 'q', question: long, options: [{ id: 'ja', label: 'Ja' }] } }],
  ['a tile', { tile: { title: 'T', state: 'open', text: long } }],
])('%s of a million characters is rendered in parts, to its end', (_what, meta) => {
  const { container } = render(cardWith(meta));
  const renderedLength = () => container.textContent.length;
  // The first part must stay below a fifth of the text, so that a huge message can't freeze the
  // conversation.
  expect(renderedLength()).toBeLessThan(200_000);
  // Clicks until the button is gone. The loop is synchronous, so it ends only if every click
  // brings the text closer to its end.
  for (let more = true; more; ) {
    const button = screen.queryByRole('button', { name: 'Mehr' });
    more = button !== null;
    if (button) fireEvent.click(button);
  }
  // The card's own labels come on top of the text, so the total exceeds the text's length once
  // everything is rendered.
  expect(renderedLength()).toBeGreaterThan(long.length);
});

test('a tile sends one request at a time, and a refusal updates its content', async () => {
  const tile = { title: 'Bestellen?', state: 'pending', rev: 1, actions: [{ id: 'yes', label: 'Ja' }] };
  store({ tile });
  // Reassigned by each new request, so it always refuses the latest one.
  let refuse = (_: unknown) => {};
  const tileAction = vi.fn((..._request: unknown[]) => new Promise((_, reject) => (refuse = reject)));
  setApi({ tileAction, listMessages: listMessages() } as unknown as ApiClient);
  render(<FirstMessage />);
  const button = screen.getByRole('button', { name: 'Ja' });
  const sent = (count: number) => waitFor(() => expect(tileAction).toHaveBeenCalledTimes(count));
  press(button);
  press(button);
  // Two clicks, one request: the second falls into the time when the first is still running.
  await sent(1);
  const changed = { ...tile, title: 'Schon bestellt', rev: 2 };
  // The refusal itself carries the current tile, so the card can update without loading the
  // message. The code selects the explanation that is shown.
  refuse(new ApiError(403, '', '', { code: 'owner_only', tile: changed }));
  await screen.findByText('Schon bestellt');
  await screen.findByText('Das kann nur der Besitzer des Agents entscheiden.');

  // Without a response, the action may have been carried out. The retry has the same id, so that it runs only once.
  for (const [i, failure] of [new ApiError(0, 'offline'), new ApiError(422, 'no')].entries()) {
    press(screen.getByRole('button', { name: 'Ja' }));
    await sent(i + 2);
    refuse(failure);
    // The button is disabled while a request runs. Without this wait, the next click could be
    // swallowed.
    await waitFor(() => expect(screen.getByRole('button', { name: 'Ja' }).matches(':disabled')).toBe(false));
  }
  press(screen.getByRole('button', { name: 'Ja' }));
  await sent(4);
  // Takes the request id, the fourth argument, of calls two to four. After the lost response, the
  // next call repeats the id. The 422 was a definite answer, so the click after it is a new
  // attempt with a new id.
  const [, lost, again, anew] = tileAction.mock.calls.map(([, , , requestId]) => requestId);
  expect([again === lost, anew === lost]).toEqual([true, false]);
});

// The rows have a wrong type, a string where a list of recipients belongs, a question without its
// other parts, and no meta at all. Readers must answer each with null instead of throwing, since
// an exception would break the rendering of the message.
test.each([
  [{ mail_draft: 'soon' }],
  [{ mail_draft: { to: 'a@b.example' } }],
  [{ question: { question: 'Which?' } }],
  [null],
])('a message with %j has no card', (meta) => {
  expect(cardWith(meta)).toBeUndefined();
});

test.each([
  [{ tile: { title: 'Wochenumsatz' } }, 'Wochenumsatz'],
  [{ kind: 'hologram' }, 'hologram'],
  [null, 'ohne Text'],
])('a message without text is still shown if its card is unknown: %j', (meta, shown) => {
  // The content is a single space, so blank text has to count as no text.
  const message = { id: 'm', author: { type: 'agent' }, content: ' ', meta } as Message;
  const { container } = render(<MessageBody message={message} answeredInChat={false} />);
  expect(container.textContent).toContain(shown);
});

test('copying a message leaves out its card and the name of a code block’s language', () => {
  const message = {
    id: 'm',
    author: { type: 'agent' },
    content: 'So geht es:\n\n```ts\nrun();\n```',
    meta: { tile: { title: 'Fertig?' } },
    edited_at: '2026-01-01T00:00:00Z',
  } as unknown as Message;
  const { container } = render(<MessageBody message={message} answeredInChat={false} />);
  // Proves that the card is on the page. Otherwise its absence from the copied text would mean
  // nothing.
  screen.getByText('Fertig?');
  expect(messageClipboardContent(message, container).text).toBe('So geht es:\n\nrun();');
});

// An email's subject gets an extra line break before the parts are joined, which gives the empty
// line between “Angebot” and “Hallo”. The question's own words come from its rendered Markdown,
// without the asterisks, and the options follow as a list.
test.each([
  ['an email', { mail_draft: { ...draft, subject: 'Angebot' } }, 'Angebot\n\nHallo'],
  [
    'a question',
    { question: { id: 'q', question: '**Wann?**', options: [{ id: 'a', label: 'Heute' }] } },
    'Wann?\n- Heute',
  ],
  ['a tile', { tile: { title: 'Bestellen?', text: 'Zwei Kisten' } }, 'Bestellen?\nZwei Kisten'],
])('copying a message that shows %s instead of its text copies the card’s text', (_what, meta, words) => {
  const message = { id: 'm', author: { type: 'agent' }, content: '[tile]', meta } as unknown as Message;
  const { container } = render(<MessageBody message={message} answeredInChat={false} />);
  expect(messageClipboardContent(message, container).text).toBe(words);
});

test('copying a very long text includes the parts that aren’t rendered yet', () => {
  // The last word lies behind a million characters, far beyond the first rendered part, so it
  // can't be taken from the page.
  const message = { id: 'm', author: { type: 'agent' }, content: `${long}Ende` } as unknown as Message;
  const { container } = render(<MessageBody message={message} answeredInChat={false} />);
  expect(messageClipboardContent(message, container).text).toMatch(/Ende$/);
});

/**
 * Passes the stored message to a card directly, bypassing the readers.
 */
const FirstCard = ({ Card }: { Card: (props: { message: Message }) => ReactNode }) => (
  <Card message={useStore((state) => state.lists.c!.items[0]!)} />
);
/**
 * Adapts a card that takes a list of messages to the single message that FirstCard passes.
 */
const InstructionCard = ({ message }: { message: Message }) => <InstructionChangesCard items={[message]} />;

test.each([
  ['Erlauben', 'Erlaubt am Mac', OsApprovalCard, { state: 'pending', tool: 'os_type', agent_id: 'a' }],
  ['Ablehnen', 'Abgelehnt am Mac', OsApprovalCard, { state: 'pending', tool: 'os_type', agent_id: 'a' }],
  ['Übernehmen', '', InstructionCard, { kind: 'instructions_proposed', agent_id: 'a', version_id: 'v' }],
  [
    'Erneut versuchen',
    'Erneut gestartet',
    InterruptedRunLine,
    { kind: 'run_interrupted', run_id: 'r', retry: true },
  ],
])('a card shows the result of “%s” even without a live event', async (name, shown, Card, meta) => {
  // Resolves without a value, so the card has to derive the shown result from the person's own
  // choice.
  const done = async () => {};
  const answers = { decideOsApproval: done, decideInstructionVersion: done, retryRun: done };
  setApi(answers as unknown as ApiClient);
  store(meta);
  const { container } = render(<FirstCard Card={Card} />);
  press(screen.getByRole('button', { name }));
  // For the row with an empty expected text, this is the check that counts, since every text
  // contains the empty string.
  await waitFor(() => expect(screen.queryByRole('button', { name })).toBeNull());
  expect(container.textContent).toContain(shown);
});

test('a card that was decided on another device without a live event shows that after a click', async () => {
  const open = { state: 'pending', tool: 'os_type', agent_id: 'a' };
  const message = store(open);
  // The decision is the opposite of the click below, so the card can't pass by showing the
  // person's own choice. It has to load the message after the conflict.
  const denied = { ...message, meta: { ...open, state: 'denied', decided_on: 'iphone' } };
  setApi({
    decideOsApproval: () => Promise.reject(new ApiError(409, 'Already decided')),
    listMessages: async () => [denied],
  } as unknown as ApiClient);
  render(<FirstCard Card={OsApprovalCard} />);
  press(screen.getByRole('button', { name: 'Erlauben' }));
  await screen.findByText('Abgelehnt auf dem iPhone');
});

test('a question about an MCP tool shows the codes of deceptive characters', () => {
  const meta = { state: 'pending', source: 'mcp', tool: 'pay', summary: 'to: Ann\u202E\namount:\u00A01' };
  const { container } = render(<OsApprovalCard message={store(meta)} />);
  // The line break stays a line break, while the direction mark and the no-break space turn into
  // their codes, without leading zeros.
  expect(container.querySelector('pre')?.textContent).toBe('to: Ann\\u{202E}\namount:\\u{A0}1');
});

test('a click right after an agent’s proposal has appeared does not accept it', async () => {
  const decideInstructionVersion = vi.fn(async () => {});
  setApi({ decideInstructionVersion } as unknown as ApiClient);
  const meta = { kind: 'instructions_proposed', agent_id: 'a', version_id: 'v', reason: 'Kürzer' };
  render(<InstructionChangesCard items={[{ id: 'm', created_at: '', meta } as unknown as Message]} />);
  const accept = screen.getAllByRole('button').find(({ dataset }) => dataset.variant === 'primary')!;
  // Clicks without moving the clock, as if the card had slid under the pointer in mid-click.
  fireEvent.click(accept);
  expect(decideInstructionVersion).not.toHaveBeenCalled();
  press(accept);
  // Exactly one call means that the early click was dropped, not merely postponed.
  expect(decideInstructionVersion).toHaveBeenCalledExactlyOnceWith('a', 'v', 'accept');
});
