// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { Profile } from '@/lib/records/people';
import { watchWriting } from '@/lib/writing';
import { openColumnForm } from '@/store/place/column-form';
import { requestComposerFocus } from '@/store/place/focus';
import { keepLastPerson } from '@/store/place/saved-views';
import { getState, setApi, setState } from '@/store/state';
import { Composer, type ComposerHandle } from './composer';
import { loadDraft, saveDraft } from './drafts';
import { sentText } from './sent-text';

// The store is shared by all tests of this file, so messages left by one test would otherwise
// count in the next.
beforeEach(() => setState({ pending: [] }));
afterEach(cleanup);

// The first three Enters must leave the queue empty: one during a composition, one with key code
// 229 and one with Shift. Of the two plain ones, the first sends and empties the field, so the
// second has nothing to send.
test('Enter sends a message once, but not with Shift or during a composition', () => {
  render(<Composer channelId="c" threadRootId={null} />);
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  field.value = 'にほん';
  fireEvent.input(field);
  const sent = () => getState().pending.map(({ content }) => content);
  fireEvent.keyDown(field, { key: 'Enter', isComposing: true });
  fireEvent.keyDown(field, { key: 'Enter', keyCode: 229 });
  fireEvent.keyDown(field, { key: 'Enter', shiftKey: true });
  expect(sent()).toEqual([]);
  fireEvent.keyDown(field, { key: 'Enter' });
  fireEvent.keyDown(field, { key: 'Enter' });
  expect([field.value, sent()]).toEqual(['', ['にほん']]);
});

// Each case names the situation, the tag that must have the focus at the end and what happens just
// before the composer asks for it. The search field starts with the focus, so `INPUT` means that
// the composer left it alone.
test.each<[string, string, () => unknown]>([
  ['takes the focus', 'TEXTAREA', () => {}],
  [
    'leaves it to a field in which the person has begun to write',
    'INPUT',
    () => document.activeElement?.dispatchEvent(new InputEvent('input', { bubbles: true })),
  ],
  [
    'leaves it to the element to which the person moves it with Tab',
    'INPUT',
    () => {
      const search = document.activeElement as HTMLElement;
      // A microtask runs only after the synchronous focus request below, so the person's Tab comes
      // between the request and the awaited frames.
      queueMicrotask(() => {
        fireEvent.keyDown(document.activeElement!, { key: 'Tab' });
        search.focus();
      });
    },
  ],
  ['leaves it to an open dialog', 'INPUT', () => document.body.setAttribute('role', 'dialog')],
  [
    'leaves it if unsaved edits cover it',
    'INPUT',
    () => {
      window.innerWidth = 1000;
      // `openColumnForm` returns its own cleanup, which runs after the test so that the form
      // doesn't cover the composer in later tests.
      onTestFinished(openColumnForm({ hasEdits: () => true, ask: () => {} }));
    },
  ],
])(
  'the composer of an open thread in which the person wants to write %s',
  async (_case, focused, happens) => {
    onTestFinished(watchWriting());
    render(
      <>
        <input aria-label="Search" />
        <Composer channelId="c" threadRootId="root" />
      </>,
    );
    act(() => screen.getByRole('textbox', { name: 'Search' }).focus());
    happens();
    requestComposerFocus('c', 'root');
    // The focus may move some frames after the request. Checking at once could miss a late move
    // and let the `INPUT` cases pass wrongly.
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
    // Removed before the assertion, so that a failure can't leave the dialog role on the body for
    // the next test.
    document.body.removeAttribute('role');
    expect(document.activeElement?.tagName).toBe(focused);
  },
);

// Here no focus is requested: mounting alone must not take it, so it stays on the body.
test('the composer of a channel that opens under unsaved edits doesn’t take the focus', () => {
  window.innerWidth = 1000;
  onTestFinished(openColumnForm({ hasEdits: () => true, ask: () => {} }));
  render(<Composer channelId="c" threadRootId={null} />);
  expect(document.activeElement).toBe(document.body);
});

// In the first row a leading tab is mere white space and goes. In the other two the text is a
// table, where a leading tab stands for an empty first cell: without it, "Mai" would move one
// column to the left. Line breaks at the end go in every row.
test.each([
  [' \n\tHallo\n', 'Hallo'],
  ['\tMai\tJuni\nLampen\t3\t4\n', '\tMai\tJuni\nLampen\t3\t4'],
  ['\tMai\nLampen\t3', '\tMai\nLampen\t3'],
])('%j is sent without the white space around it, but with all cells of a table', (written, sent) => {
  expect(sentText(written)).toBe(sent);
});

// The same button sends and stops. The message goes out at 0 ms and the agent appears at 600 ms,
// so a click at that moment was probably still meant for Send and is ignored. At 1600 ms a click
// stops the agent.
test('a second click on Send does not stop an agent that has just begun to work', () => {
  vi.useFakeTimers();
  const stop = vi.fn();
  const composer = (ids: string[]) => <Composer channelId="c" threadRootId={null} stop={{ ids, stop }} />;
  const { rerender } = render(composer([]));
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  field.value = 'Hallo';
  fireEvent.input(field);
  const button = document.querySelector('.bw-send')!;
  fireEvent.click(button);
  expect(getState().pending).toHaveLength(1);
  vi.advanceTimersByTime(600);
  rerender(composer(['nora']));
  fireEvent.click(button);
  expect(stop).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  fireEvent.click(button);
  expect(stop).toHaveBeenCalledOnce();
  // Unmounted by hand, since the next part needs a composer that has sent nothing and `.bw-send`
  // must match only one button.
  cleanup();

  // An agent that was already working can be stopped immediately.
  render(composer(['nora']));
  // The mock isn't reset, so the count of two includes the stop from the first part.
  fireEvent.click(document.querySelector('.bw-send')!);
  expect(stop).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

// Enter must send the text although an agent is working and a file has failed. Afterwards the
// failed file is still listed, and the button offers to stop instead of waiting for that file.
test('a failed file stays when the text is sent, and an agent can still be stopped', async () => {
  const stop = vi.fn();
  render(<Composer channelId="c" threadRootId={null} stop={{ ids: ['nora'], stop }} />);
  const tooBig = new File(['x'], 'plan.pdf');
  // The file has one byte but reports 20,971,521, which spares the test from allocating that much.
  Object.defineProperty(tooBig, 'size', { value: 20_971_521 });
  fireEvent.change(document.querySelector('input[type=file]')!, { target: { files: [tooBig] } });
  await screen.findByText('plan.pdf');
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  field.value = 'Hier ist der Plan';
  fireEvent.input(field);
  fireEvent.keyDown(field, { key: 'Enter' });
  expect(getState().pending).toMatchObject([{ content: 'Hier ist der Plan' }]);
  expect(screen.getByText('plan.pdf')).toBeTruthy();
  expect(document.querySelector('.bw-send')?.getAttribute('aria-label')).toBe('Stoppen');
});

test('a message waits for a file that was chosen just before', () => {
  // This promise never settles, so the upload stays unfinished for the whole test.
  const startUpload = { promise: new Promise(() => {}), abort() {} };
  setApi({ uploadAttachment: () => startUpload } as unknown as ApiClient);
  const composer = createRef<ComposerHandle>();
  render(<Composer channelId="c" threadRootId={null} ref={composer} />);
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  field.value = 'Hier ist der Plan';
  fireEvent.input(field);
  // Both steps share one `act`, which delays rendering until its end. The Enter must therefore
  // notice the new file without relying on a render.
  act(() => {
    composer.current!.addFiles([new File(['x'], 'plan.pdf')]);
    // The file was added, but the composer hasn't rendered again yet.
    fireEvent.keyDown(field, { key: 'Enter' });
  });
  // Nothing was sent, and the focus stays in the field so that the person can go on writing.
  expect([getState().pending, document.activeElement]).toEqual([[], field]);
  expect(screen.getByRole('status').textContent).toBe('Warte, bis alles hochgeladen ist');
});

/** Renders a composer that can switch channels while the service hasn't said who the person is. */
function nameless() {
  setApi({} as ApiClient);
  setState({ profile: null });
  const { rerender } = render(<Composer channelId="a" threadRootId={null} />);
  const field = () => screen.getByRole<HTMLTextAreaElement>('textbox');
  return {
    field,
    // Renders the same composer again with another channel instead of mounting a new one, so the
    // test covers how it swaps its text.
    go: (channelId: string) => rerender(<Composer channelId={channelId} threadRootId={null} />),
    write(text: string) {
      field().value = text;
      fireEvent.input(field());
    },
    // Simulates the late answer of the service about who is signed in.
    isNamed: () => act(() => setState({ profile: { user: { id: 'me' } } as Profile })),
  };
}

// The id kept from the last sign-in is enough to find the draft. When the profile then confirms
// the same person, neither the text nor the caret at 2 may change, as they could be in the middle
// of typing.
test('the person who was signed in last can continue their drafts before the service identifies them', () => {
  localStorage.clear();
  keepLastPerson('me');
  saveDraft('me', 'a', 'A long letter');
  const { field, go, write, isNamed } = nameless();
  expect(field().value).toBe('A long letter');
  write('A long letter, and more');
  go('b');
  go('a');
  expect(field().value).toBe('A long letter, and more');
  field().setSelectionRange(2, 2);
  isNamed();
  expect([field().value, field().selectionStart]).toEqual(['A long letter, and more', 2]);
});

// Without a remembered person, the saved draft must not appear, so the field holds only the new
// words. Once the person is known, the old draft goes in front, separated by an empty line.
test('text written before the person is known is added to their draft later, and nobody else gets it', () => {
  localStorage.clear();
  saveDraft('me', 'a', 'A long letter');
  const { field, go, write, isNamed } = nameless();
  write('new words');
  go('b');
  write('elsewhere');
  go('a');
  expect(field().value).toBe('new words');
  field().setSelectionRange(3, 3);
  isNamed();
  // The caret keeps its place in the new words: 13 characters of the old draft, 2 line breaks and
  // the former position 3 make 18.
  expect([field().value, field().selectionStart]).toEqual(['A long letter\n\nnew words', 18]);
  go('b');
  expect(field().value).toBe('elsewhere');
  // The joined text must also have been saved, not just shown.
  expect(loadDraft('me', 'a')).toBe('A long letter\n\nnew words');
  cleanup();

  // Text written by someone who was never identified must be gone after unmounting, so the next
  // composer for the same channel starts empty.
  const first = nameless();
  first.write('a secret');
  first.go('b');
  cleanup();
  expect(nameless().field().value).toBe('');
});
