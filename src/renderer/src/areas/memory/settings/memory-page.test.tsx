// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { MemoryEntry } from '@/lib/records/memories';
import { setLanguage } from '@/lib/texts/translate';
import { SaveBarOutlet, SaveBarProvider } from '@/settings/save-bar';
import { openWorkspace } from '@/store/testing/workspace';
import { MemoryPage } from './memory-page';
import '@/settings/texts';

afterEach(cleanup);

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
  for (const name of way) fireEvent.click(await screen.findByRole('button', { name }));
  fireEvent.change(screen.getByLabelText('Content'), { target: { value: 'my long text' } });
  fireEvent.click(screen.getByRole('button', { name: 'Memory' }));
  fireEvent.click(screen.getByRole('button', { name: 'Keep editing' }));
  expect(screen.getByDisplayValue('my long text')).toBeTruthy();
  fireEvent.click(screen.getByRole('button', { name: 'Memory' }));
  fireEvent.click(screen.getByRole('button', { name: 'Discard' }));
  expect(screen.queryByLabelText('Content')).toBeNull();
});
