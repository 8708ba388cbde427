// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { BoardCard } from '@/lib/records/board';
import { emitBoardChanged, openBoardCard } from '@/store/board';
import { preventAutoFocus } from '@/store/place/focus';
import { counters, getState, setState } from '@/store/state';
import { message, openWorkspace } from '@/store/testing/workspace';
import { BoardCardPanel } from './card-panel';
import { useBoardCards, useRetries } from './use-board-cards';

/**
 * Keeps the real clock before it is replaced; a mock that called `performance.now` would call
 * itself.
 */
const now = performance.now.bind(performance);
/**
 * Milliseconds added to the clock, so a test can let reading time pass without waiting. Nothing
 * resets it between tests, so they add to it.
 */
let read = 0;
// `void` matters here: Vitest runs a function returned from `beforeEach` as a cleanup, and the
// mock is a function.
beforeEach(() => void vi.spyOn(performance, 'now').mockImplementation(() => now() + read));
// A panel left over from an earlier test would still be found by the queries and could react to
// keys on the window.
afterEach(cleanup);

/**
 * Everything is derived from the id: 'first' gives the message 'm-first' and the options
 * 'first-one' and 'first-two', labelled 'first one' and 'first two'.
 */
const ask = (id: string, allow_other = false) => {
  const options = ['one', 'two'].map((name) => ({ id: `${id}-${name}`, label: `${id} ${name}` }));
  const question = { id, question: `${id}?`, options, allow_other, answer: null };
  return message({ id: `m-${id}`, author: { type: 'agent', id: 'a-1' }, meta: { question } });
};
/**
 * Each need points to the message that `ask` builds for the same id, which is how the panel can
 * find the question with its options.
 */
const card = (id: string, needs: string[] = []): BoardCard => ({
  id,
  title: id,
  state: 'waiting',
  agent_ids: [],
  needs: needs.map((need) => ({ id: need, agent_id: 'a-1', text: need, message_id: `m-${need}` })),
  place: { kind: 'channel', channel_id: 'general' },
});

test('a digit key answers the first open question once, unless it was meant for something else', async () => {
  const asked = [ask('first'), ask('second')];
  const answerQuestion = vi.fn(async () => ({ answer: null }));
  openWorkspace({
    listBoard: async () => [card('c', ['first', 'second'])],
    listMessages: async () => asked as never,
    answerQuestion: answerQuestion as never,
  });
  render(<BoardCardPanel id="c" />);
  await screen.findByText('first one');
  await screen.findByText('second one');

  // The question has only just appeared, so this press may have been meant for what was there
  // before and must not count.
  fireEvent.keyDown(window, { key: '2' });
  read += 1000;
  // Even after a second of reading time, the key must be ignored while automatic focus is
  // prevented. The higher `navSeq` below ends that state.
  preventAutoFocus();
  fireEvent.keyDown(window, { key: '2' });
  counters.navSeq++;
  // There are only two options, so 3 matches none. The next presses fail for other reasons: a held
  // key, a shortcut with Ctrl and an event that was already handled.
  fireEvent.keyDown(window, { key: '3' });
  fireEvent.keyDown(window, { key: '2', repeat: true });
  fireEvent.keyDown(window, { key: '2', ctrlKey: true });
  // Without `cancelable`, `preventDefault` would have no effect and the event would look
  // unhandled.
  const handled = new KeyboardEvent('keydown', { key: '2', cancelable: true });
  handled.preventDefault();
  window.dispatchEvent(handled);
  expect(answerQuestion).not.toHaveBeenCalled();

  // The second press follows before the first answer is through. It must neither answer the first
  // question again nor fall through to the second one.
  fireEvent.keyDown(window, { key: '2' });
  fireEvent.keyDown(window, { key: '1' });
  await waitFor(() => expect(screen.queryByText('first one')).toBeNull());
  // The key 2 stands for the second option, and the list with a single call shows that the later 1
  // was dropped.
  expect(answerQuestion.mock.calls).toEqual([['first', { option_ids: ['first-two'] }]]);
  expect(screen.getByText('second one')).toBeDefined();
});

// In one case the card returns without the question, in the other the board no longer has the card
// at all.
test.each([
  ['the question is gone', [card('c', ['next'])]],
  ['its card is gone', []],
])('a half-written answer can still be sent when %s', async (_, after) => {
  const postMessage = vi.fn(async (_channel: string, body: object) => message(body));
  const answerQuestion = vi.fn(async () => ({ answer: null }));
  // Read anew on each call of `listBoard`, so assigning it later changes what the next load
  // returns.
  let cards = [card('c', ['asked', 'next'])];
  openWorkspace({
    listBoard: async () => cards,
    listMessages: async () => [ask('asked', true), ask('next')],
    answerQuestion: answerQuestion as never,
    postMessage: postMessage as never,
  });
  render(<BoardCardPanel id="c" />);
  const field = await screen.findByRole<HTMLInputElement>('textbox');
  fireEvent.change(field, { target: { value: '3 Stück' } });
  // The new list must be in place before the event, because the event starts the reload.
  cards = after;
  act(emitBoardChanged);
  await waitFor(() => expect(screen.queryByText('asked one')).toBeNull());
  // Compares the element itself: a field that was mounted again could show the same text but would
  // have lost the cursor.
  expect(screen.getByRole('textbox')).toBe(field);
  fireEvent.keyDown(field, { key: 'Enter' });
  await waitFor(() => expect(screen.queryByRole('textbox')).toBeNull());
  // The question can no longer take an answer, so the text goes out as an ordinary message.
  expect(postMessage.mock.calls.map(([, body]) => body)).toEqual([
    expect.objectContaining({ content: '3 Stück' }),
  ]);
  expect(answerQuestion).not.toHaveBeenCalled();
});

// Choosing an option must not drop what was typed; both belong in one answer.
test('text written beside the options is sent with the chosen option', async () => {
  const answerQuestion = vi.fn(async () => ({ answer: null }));
  openWorkspace({
    listBoard: async () => [card('c', ['matt'])],
    listMessages: async () => [ask('matt', true)],
    answerQuestion: answerQuestion as never,
  });
  render(<BoardCardPanel id="c" />);
  fireEvent.change(await screen.findByRole('textbox'), { target: { value: 'only if it is matt' } });
  read += 1000;
  fireEvent.click(screen.getByText('matt two'));
  await waitFor(() => expect(answerQuestion).toHaveBeenCalled());
  expect(answerQuestion).toHaveBeenCalledWith('matt', {
    option_ids: ['matt-two'],
    text: 'only if it is matt',
  });
});

test('a half-written answer is restored when its card opens again', async () => {
  // No messages are returned, so the question has no options to show, but its answer field is
  // there all the same.
  openWorkspace({ listBoard: async () => [card('c', ['first'])], listMessages: async () => [] as never });
  const field = () => screen.findByLabelText<HTMLInputElement>('Selbst antworten …');
  const panel = render(<BoardCardPanel id="c" />);
  fireEvent.change(await field(), { target: { value: 'The green' } });
  // Unmounting discards the state of the component, so the text can only come back if it is kept
  // outside it.
  panel.unmount();
  render(<BoardCardPanel id="c" />);
  expect((await field()).value).toBe('The green');
});

test('marking a card as done does not close another card that was opened in the meantime', async () => {
  // The promise runs its function at once, so `finish` is the real resolver before it is used; the
  // empty function is just a start value.
  let finish = () => {};
  const saved = new Promise<void>((resolve) => {
    finish = resolve;
  });
  const [slow, next] = [card('slow'), card('next')];
  // Saving stays pending until the test calls `finish`, which leaves time to open the other card.
  openWorkspace({ listBoard: async () => [slow, next], setBoardState: () => saved });
  openBoardCard({ cardId: 'slow', card: slow });
  render(<BoardCardPanel id="slow" />);
  fireEvent.click(screen.getByRole('button', { name: 'Als erledigt markieren' }));
  openBoardCard({ cardId: 'next', card: next });
  // Completes the save of 'slow' while 'next' is open. Closing whatever panel is open at that
  // point would close the wrong card.
  await act(async () => finish());
  expect(getState().areaPanel).toBe('board:next');
});

// The toast outlives the switch, so the undo has to remember the organisation in which the card
// was marked as done.
test('undo reopens a card in its own organisation after a switch to another one', async () => {
  const setBoardState = vi.fn(async () => {});
  openWorkspace({ listBoard: async () => [card('c')], setBoardState }, { contextOrgId: 'own' });
  render(
    <>
      <BoardCardPanel id="c" />
      <ToastHost />
    </>,
  );
  fireEvent.click(await screen.findByRole('button', { name: 'Als erledigt markieren' }));
  const toast = (await screen.findByText('„c“ ist erledigt.')).closest<HTMLElement>('.bw-toast')!;
  const undo = within(toast).getByRole('button', { name: 'Rückgängig' });
  setState({ contextOrgId: 'other' });
  // Set after the card was marked as done, so only the undo fails.
  setBoardState.mockRejectedValue(new Error('No connection'));
  fireEvent.click(undo);
  // 'own' must come from the time of the first click; reading the current organisation would send
  // 'other'.
  expect(setBoardState).toHaveBeenLastCalledWith('c', 'waiting', 'own');
  // The failed undo has to be reported to the user and not just dropped.
  await screen.findByText('No connection');
});

test('a panel that waits for the card of an event shows it as soon as it exists', async () => {
  const cards: BoardCard[] = [];
  // Returns a copy each time: with the same array, React would see no new value after the push and
  // might not render.
  openWorkspace({ listBoard: async () => [...cards], refreshBoard: async () => null });
  // The id names an event and not a card; the card is later found by its `event_session_id`.
  render(<BoardCardPanel id="ev:mail" />);
  await screen.findByText('Noch keine Karte');
  cards.push({ ...card('Reply'), place: { kind: 'event', channel_id: 'general', event_session_id: 'mail' } });
  act(emitBoardChanged);
  await screen.findByRole('heading', { name: 'Reply' });
});

test('a stale response does not replace the cards of the board, and a failed load keeps them', async () => {
  // Collects the handlers of each request, so the test can settle them in an order of its choice.
  const answers: { resolve: (cards: BoardCard[]) => void; reject: (error: Error) => void }[] = [];
  const listBoard = () =>
    new Promise<BoardCard[]>((resolve, reject) => void answers.push({ resolve, reject }));
  openWorkspace({ listBoard });
  const { result } = renderHook(() => useBoardCards());
  // Both requests are under way together. The second one answers first, so the late answer to the
  // first is out of date and must be ignored.
  const [first, second] = [result.current.load(), result.current.load()];
  await act(async () => {
    answers[1]!.resolve([card('new')]);
    await second;
    answers[0]!.resolve([card('old')]);
    await first;
  });
  expect(result.current.cards?.map(({ id }) => id)).toEqual(['new']);
  await act(async () => {
    const third = result.current.load();
    answers[2]!.reject(new Error('gone'));
    // A failed load resolves to null instead of rejecting, so callers may ignore the promise.
    expect(await third).toBeNull();
  });
  expect(result.current).toMatchObject({ cards: [{ id: 'new' }], error: { message: 'gone' } });
});

test('a board that could not be loaded is requested again at growing intervals until it loads', async () => {
  // Has to come before the hook is rendered, so that its retries use the fake timers.
  vi.useFakeTimers();
  const listBoard = vi.fn<() => Promise<BoardCard[]>>(async () => Promise.reject(new Error('offline')));
  openWorkspace({ listBoard });
  const { result, unmount } = renderHook(() => {
    const board = useBoardCards();
    // The same call as in the board's view: the error is passed on only while there are no cards.
    useRetries(board.cards ? null : board.error, board.load);
    return board;
  });
  const pass = (ms: number) => act(async () => void (await vi.advanceTimersByTimeAsync(ms)));
  await act(async () => void (await result.current.load()));
  await pass(5000);
  await pass(5000);
  // One request at the start and one retry within ten seconds. A fixed interval of five seconds
  // would have made three requests by now.
  expect(listBoard).toHaveBeenCalledTimes(2);
  listBoard.mockResolvedValue([]);
  await pass(5000);
  // An empty list is a success too and ends the retries, as the unchanged count after another 100
  // seconds shows.
  expect(result.current.cards).toEqual([]);
  await pass(100_000);
  expect(listBoard).toHaveBeenCalledTimes(3);
  unmount();
  vi.useRealTimers();
});
