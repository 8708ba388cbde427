// @vitest-environment happy-dom
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { expect, test } from 'vitest';
import { INITIAL_APP_STATE } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { SearchPalette } from './search-palette';

const nothing = () => {};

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

test('a dismissed search gives the focus back to the draft', async () => {
  const none = async () => [];
  openWorkspace(
    { listBoard: none, listMemories: none },
    { threadList: { ...INITIAL_APP_STATE.threadList, missing: true } },
  );
  render(<Page />);
  const draft = screen.getByRole('textbox', { name: 'Draft' });
  act(() => draft.focus());
  fireEvent.keyDown(draft, { key: 'k' });
  const field = await screen.findByRole('combobox');
  await waitFor(() => expect(document.activeElement).toBe(field));
  fireEvent.keyDown(field, { key: 'Escape' });
  await waitFor(() => expect(document.activeElement).toBe(draft));
});
