// @vitest-environment happy-dom
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { ApiClient } from '@/lib/api/api-client';
import { setLanguage } from '@/lib/texts/translate';
import { INITIAL_APP_STATE } from '@/store/state';
import { agent, openWorkspace } from '@/store/testing/workspace';
import { SearchPalette } from './search-palette';

const nothing = () => {};

/**
 * Stands in for the app around the palette: any key in the draft mounts it, and `onClose` unmounts
 * it. The focus can thus be followed from the draft into the search and back.
 */
function Page() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <textarea aria-label="Draft" onKeyDown={() => setOpen(true)} />
      {open && (
        <SearchPalette
          onClose={() => setOpen(false)}
          onNewChannel={nothing}
          onNewAgent={nothing}
          onSettings={nothing}
        />
      )}
    </>
  );
}

test('closing the search returns the focus to the draft', async () => {
  const none = async () => [];
  // With `missing` set, the palette doesn't start loading the thread list when it mounts, so no
  // stub is needed for that request.
  openWorkspace(
    { listBoard: none, listMemories: none },
    { threadList: { ...INITIAL_APP_STATE.threadList, missing: true } },
  );
  render(<Page />);
  const draft = screen.getByRole('textbox', { name: 'Draft' });
  act(() => draft.focus());
  fireEvent.keyDown(draft, { key: 'k' });
  const field = await screen.findByRole('combobox');
  // Waits for the focus to arrive, because Escape has to be pressed from inside the dialog.
  await waitFor(() => expect(document.activeElement).toBe(field));
  fireEvent.keyDown(field, { key: 'Escape' });
  await waitFor(() => expect(document.activeElement).toBe(draft));
});

test.each([
  ['de', 'Sprache', 'Darstellung'],
  ['de', 'tools', 'MCP-Server'],
  ['en', 'language', 'Appearance'],
  ['en', 'tools', 'MCP servers'],
])('the search finds settings by related words: %s, %s', async (lang, word, title) => {
  setLanguage(lang);
  const none = async () => [];
  openWorkspace(
    { listBoard: none, listMemories: none, listFiles: async () => ({ items: [], next_cursor: null }) },
    { threadList: { ...INITIAL_APP_STATE.threadList, missing: true } },
  );
  const { unmount } = render(
    <SearchPalette onClose={nothing} onNewChannel={nothing} onNewAgent={nothing} onSettings={nothing} />,
  );
  fireEvent.change(await screen.findByRole('combobox'), { target: { value: word } });
  // `getByRole` throws unless exactly one option exists, so this also checks that the word finds
  // no other result.
  expect(screen.getByRole('option').textContent).toContain(title);
  unmount();
  setLanguage('de');
});

test('closing the search aborts its pending requests', async () => {
  // Holds the abort signal of each request by its path, so the test can see which requests were
  // made and whether they were ended.
  const asked = new Map<string, AbortSignal>();
  const fetch: typeof globalThis.fetch = (url, init) => {
    asked.set(new URL(String(url)).pathname, init!.signal!);
    // Never settles, so the requests are still pending when the palette is unmounted.
    return new Promise(() => {});
  };
  // The real client runs on top of the fake fetch, so the test covers the signal's whole way from
  // the palette to the request.
  const { listBoard, listMemories, listFiles } = new ApiClient('https://api.test', 'wss://x', 't', { fetch });
  openWorkspace(
    { listBoard, listMemories, listFiles },
    { threadList: { ...INITIAL_APP_STATE.threadList, missing: true } },
  );
  const { unmount } = render(
    <SearchPalette onClose={nothing} onNewChannel={nothing} onNewAgent={nothing} onSettings={nothing} />,
  );
  fireEvent.change(await screen.findByRole('combobox'), { target: { value: 'plan' } });
  await waitFor(() => expect([...asked.keys()]).toEqual(['/bolm/board', '/bolm/memories', '/bolm/files']));
  const ended = () => [...asked.values()].filter(({ aborted }) => aborted).length;
  // Rules out an earlier abort, so the three counted after `unmount` can only come from closing.
  expect(ended()).toBe(0);
  unmount();
  expect(ended()).toBe(3);
});

test.each([
  ['first', 'mail-one'],
  ['chosen', 'mail-two'],
])('the %s result stays selected when files load above it, even under a mouse', async (which, name) => {
  const close = vi.fn();
  const none = async () => [];
  // Replaced by the promise's own resolver once `listFiles` is called. The test must therefore
  // wait for that call before it answers.
  let answer = (_files: unknown) => {};
  const listFiles = vi.fn(() => new Promise<never>((done) => (answer = done as typeof answer)));
  openWorkspace(
    { listBoard: none, listMemories: none, listFiles },
    {
      threadList: { ...INITIAL_APP_STATE.threadList, missing: true },
      agents: [agent('mail-one'), agent('mail-two')],
    },
  );
  const { unmount } = render(
    <SearchPalette onClose={close} onNewChannel={nothing} onNewAgent={nothing} onSettings={nothing} />,
  );
  const field = await screen.findByRole('combobox');
  fireEvent.change(field, { target: { value: 'mail' } });
  if (which === 'chosen') {
    const row = screen.getAllByRole('option')[1]!;
    // The movement of 1 marks a mouse that was really moved, which selects the second row. In the
    // other case nothing is touched, and the palette selects the first row by itself.
    fireEvent(row, new MouseEvent('pointermove', { bubbles: true, movementX: 1 }));
  }
  const chosen = () => screen.getByRole('option', { selected: true }).textContent;
  expect(chosen()).toContain(name);
  await waitFor(() => expect(listFiles).toHaveBeenCalled());
  // Files are listed before agents, so this row goes in above both and moves each down by one.
  const file = { id: 'f', source: 'attachment', name: 'mail.pdf', author: { name: 'Jonas' }, kind: 'file' };
  await act(async () => answer({ items: [file], next_cursor: null }));
  await screen.findByText('PDF');
  expect(chosen()).toContain(name);
  if (which === 'chosen') {
    const slid = screen.getByText('PDF').closest('[role=option]')!;
    // Has no movement, like a pointer event for a row that slid under a resting mouse. The
    // selection must not follow it.
    fireEvent(slid, new MouseEvent('pointermove', { bubbles: true }));
    expect(chosen()).toContain(name);
    // The pointer type marks the click as coming from a mouse.
    const press = (row: Element) =>
      fireEvent(row, new PointerEvent('click', { bubbles: true, pointerType: 'mouse' }));
    // The mouse was last moved over `mail-two` and the rows have just shifted, so this click
    // selects the file instead of opening it.
    press(slid);
    expect(chosen()).toContain('mail.pdf');
    expect(close).not.toHaveBeenCalled();
    // Once the row has been there long enough to be read, a click opens it even if the mouse hasn't moved.
    vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1500);
    // The second row is now `mail-one`, which the mouse hasn't pointed at either. Only the time
    // that has passed lets this click open it.
    press(screen.getAllByRole('option')[1]!);
    expect(close).toHaveBeenCalled();
  }
  unmount();
});
