// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { Human } from '@/lib/records/people';
import { setState } from '@/store/state';
import type { DictationControls, DictationOptions } from '@/voice/use-dictation';
import { Composer } from './composer';

/**
 * The options that the composer last passed to useDictation. The tests call these callbacks to
 * play the part of the speech recognition. They are replaced on each render, so the tests read
 * them from here each time.
 */
let host: DictationOptions;
/**
 * Records the order in which the composer calls the controls. It is shared by the tests, so a test
 * that compares the whole list must empty it first.
 */
const calls: string[] = [];
const speech: DictationControls = {
  phase: 'recording',
  active: true,
  block: null,
  startedAt: null,
  toggle: () => calls.push('toggle'),
  cancel: () => calls.push('cancel'),
  retry: () => calls.push('retry'),
  detach: (discard) => calls.push(discard ? 'discard' : 'detach'),
  rebase: () => calls.push('rebase'),
};
// Vitest moves this call above the imports. That works because host and speech are used only when
// the composer renders, after both have been declared.
vi.mock('@/voice/use-dictation', () => ({
  useDictation: (given: DictationOptions) => {
    host = given;
    return speech;
  },
}));
afterEach(cleanup);
// The test's DOM has no editing commands.
document.execCommand = () => false;

// The last test needs automatic sending to be switched on.
vi.mock('@/voice/dictation-prefs', () => ({ getDictationAutoSend: () => true }));

test('dictated words go to the caret or after typed text, and discarding them restores the old text', () => {
  render(<Composer channelId="c" threadRootId={null} />);
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  // Sets the value and caret first and then fires the event, as the field has already changed when
  // a browser reports input.
  const type = (value: string, caret = value.length) => {
    field.value = value;
    field.setSelectionRange(caret, caret);
    fireEvent.input(field);
  };
  act(() => field.focus());
  // Position 5 is right after "Hallo" and before the comma.
  type('Hallo, bis dann', 5);
  act(() => host.onStart());
  act(() => host.onText('ihr', 0));
  // Each call brings the whole dictated text so far, so "ihr" is replaced and not continued. The
  // space after "Hallo" is added by the composer.
  act(() => host.onText('ihr Lieben', 6));
  expect(field.value).toBe('Hallo ihr Lieben, bis dann');
  act(() => host.onCancel());
  expect(field.value).toBe('Hallo, bis dann');

  // Leaves only the calls caused by the typing below.
  calls.length = 0;
  type('Neu ');
  // Typing ends the link to the words dictated before and sets a new starting point. The next
  // words therefore follow "Neu " and replace nothing.
  expect(calls).toEqual(['detach', 'rebase']);
  act(() => host.onText('gesagt', 0));
  expect(field.value).toBe('Neu gesagt');
  fireEvent.keyDown(field, { key: 'Enter' });
  // Sending detaches the dictation with discard set, so its remaining words don't reach the
  // emptied field.
  expect(calls.at(-1)).toBe('discard');
  expect(field.value).toBe('');
});

test.each([
  // The brackets enclose the selection.
  ['Es steht neben dem [Haus]', 'Es steht neben dem Haus', 'Es steht neben dem Turm'],
  ['Es steht neben dem [Haus]', 'Es steht neben den Häusern am Hafen', 'Es steht neben den Turm am Hafen'],
  ['es steht [neben] dem Haus', 'Er steht neben dem Haus am Hafen', 'Er steht Turm dem Haus am Hafen'],
  ['es steht[] neben dem Haus', 'Er steht neben dem Haus.', 'Er stehtTurm neben dem Haus.'],
])(
  'the selection in %j stays at its words when dictation corrects the text to %j',
  (before, next, result) => {
    // The expected text serves as the channel id. It differs in each row, so a draft left by one
    // row isn't loaded in the next.
    render(<Composer channelId={result} threadRootId={null} />);
    const field = screen.getByRole<HTMLTextAreaElement>('textbox');
    act(() => field.focus());
    act(() => host.onStart());
    act(() => host.onText(before.replace(/[[\]]/g, ''), 0));
    // The closing bracket's index counts the opening bracket, which isn't in the field, hence the
    // 1. In the first row the brackets are at 19 and 24, so 19 to 23 selects "Haus".
    field.setSelectionRange(before.indexOf('['), before.indexOf(']') - 1, 'backward');
    act(() => host.onText(next, 0));
    expect(field.selectionDirection).toBe('backward');
    // Replacing the selection shows where it ended up. In the second row it has grown from "Haus"
    // to "Häusern"; in the last row it is empty, so "Turm" is inserted at the caret.
    field.setRangeText('Turm');
    expect(field.value).toBe(result);
  },
);

test('late dictated words keep the list for a mention open, with the chosen name', () => {
  const humans = ['nora', 'nord'].map((handle) => ({ user_id: handle, handle, name: handle }) as Human);
  setState({ humans });
  render(<Composer channelId="c" threadRootId={null} />);
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  act(() => field.focus());
  act(() => host.onStart());
  field.value = '@no';
  fireEvent.input(field);
  fireEvent.keyDown(field, { key: 'ArrowDown' });
  // Inserts the text and fires an input event, as browsers do.
  vi.spyOn(document, 'execCommand').mockImplementation((_command, _ui, words = '') => {
    const { selectionStart, selectionEnd } = field;
    field.setRangeText(words, selectionStart, selectionEnd);
    field.setSelectionRange(selectionStart + words.length, selectionStart + words.length);
    return fireEvent.input(field);
  });
  act(() => host.onText('Vielen Dank', 0));
  // Enter picks the chosen name and doesn't send, which shows that the list is still open. The
  // result has "nord", so the choice hasn't jumped back to the first row.
  fireEvent.keyDown(field, { key: 'Enter' });
  expect(field.value).toBe('Vielen Dank @nord ');
});

test('a dictated message is sent automatically, unless the person has typed', async () => {
  render(<Composer channelId="c" threadRootId={null} />);
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  const say = (words: string) => {
    act(() => host.onStart());
    act(() => host.onText(words, 0));
  };
  const end = () =>
    act(async () => {
      // Reports the end of dictation, then waits briefly, so that a delayed automatic send has
      // happened before the field is checked.
      host.onDone(true);
      await new Promise((done) => setTimeout(done, 20));
    });
  // Typing after the dictated words prevents sending, so the text stays. The second dictation ends
  // without typing, and the emptied field shows that the message was sent.
  say('Bis gleich');
  field.value = 'Bis gleich, ich';
  fireEvent.input(field);
  await end();
  expect(field.value).toBe('Bis gleich, ich');
  say('komme');
  await end();
  expect(field.value).toBe('');
});
