// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { MemoryEntry } from '@/lib/records/memories';
import { setLanguage } from '@/lib/texts/translate';
import { SaveBarOutlet, SaveBarProvider } from '@/settings/save-bar';
import { openWorkspace } from '@/store/testing/workspace';
import { MemoryEditDialog } from '../memory-edit-dialog';
import { MemoryPage } from './memory-page';
import '@/settings/texts';

// Removes the rendered page after each test, so that the queries of the next one don't find its
// buttons.
afterEach(cleanup);

// `way` names the buttons that lead from the list to the form, in the order of the clicks.
test.each([
  ['a new entry', ['New entry']],
  ['an existing entry', ['prices', 'Edit']],
])('going back from %s asks about unsaved edits', async (_, way) => {
  setLanguage('en');
  const memory = { id: 'm', name: 'prices', description: 'd', content: 'c', type: 'user' } as MemoryEntry;
  openWorkspace({ listMemories: async () => [memory], getMemory: async () => ({ memory, revisions: [] }) });
  render(
    <SaveBarProvider>
      <MemoryPage />
      <SaveBarOutlet />
    </SaveBarProvider>,
  );
  // Waits for each button in turn, because 'Edit' exists only after the entry was opened and
  // loaded.
  for (const name of way) fireEvent.click(await screen.findByRole('button', { name }));
  fireEvent.change(screen.getByLabelText('Content'), { target: { value: 'my long text' } });
  // 'Memory' is the back link. The first attempt is called off and must keep the text; the second
  // discards it and must close the form.
  fireEvent.click(screen.getByRole('button', { name: 'Memory' }));
  fireEvent.click(screen.getByRole('button', { name: 'Keep editing' }));
  expect(screen.getByDisplayValue('my long text')).toBeTruthy();
  fireEvent.click(screen.getByRole('button', { name: 'Memory' }));
  fireEvent.click(screen.getByRole('button', { name: 'Discard' }));
  expect(screen.queryByLabelText('Content')).toBeNull();
});

// Runs the same steps on the settings page and in the dialog, since both have to clear the error.
test.each([
  ['in the settings', <MemoryPage key="page" />],
  ['in a dialog', <MemoryEditDialog key="dialog" onClose={() => {}} onSaved={() => {}} />],
])('the error about a name that is taken disappears when the name changes: %s', async (_, form) => {
  setLanguage('en');
  // The 409 from the server is what makes the form report the name as taken.
  openWorkspace({
    listMemories: async () => [],
    createMemory: () => Promise.reject(new ApiError(409, 'Taken')),
  });
  render(
    <SaveBarProvider>
      {form}
      <SaveBarOutlet />
    </SaveBarProvider>,
  );
  // The page starts with an empty list and needs a click to open the form. The dialog shows its
  // form, and so 'Save', from the start.
  const add = await screen.findByRole('button', { name: /New entry|Save/ });
  if (add.textContent !== 'Save') fireEvent.click(add);
  for (const field of ['Name', 'Description', 'Content'])
    fireEvent.change(screen.getByLabelText(field), { target: { value: 'prices' } });
  fireEvent.click(screen.getByRole('button', { name: /^Save/ }));
  expect(await screen.findAllByText(/already exists/)).not.toEqual([]);
  // The settings form ignores edits while it is saving. Without this wait, the new name could be
  // dropped and the error would stay.
  await waitFor(() => expect(screen.getByRole('button', { name: /^Save/ }).ariaBusy).not.toBe('true'));
  fireEvent.change(screen.getByLabelText('Name'), { target: { value: 'new prices' } });
  expect(screen.queryByText(/already exists/)).toBeNull();
});
