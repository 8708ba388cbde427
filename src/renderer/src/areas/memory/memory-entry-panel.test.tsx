// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { MemoryEntry } from '@/lib/records/memories';
import { getState, setState } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { MemoryEntryPanel } from './memory-entry-panel';
import { reloadMemories } from './memory-store';
import './texts';

// Takes the rendered panel out of the document, so that the queries of the next test don't find
// it.
afterEach(cleanup);

// Covers the node that MemoryEntryPanel keeps in `edited`: the view no longer has the entry, but
// the form must survive with its text.
test('an entry that an agent deletes stays open while the person edits it', async () => {
  // listMemories reads this variable at each call, so setting it to an empty list below acts as
  // the deletion by the agent.
  let stored = [{ id: 'm', name: 'prices', description: 'd', content: 'c', type: 'user' } as MemoryEntry];
  openWorkspace({ listMemories: async () => stored, listMemoryLinks: async () => [] });
  setState({ areaPanel: 'memory:m:m' });
  render(<MemoryEntryPanel id="m:m" />);
  // The head and the foot of the panel both have an edit button; either would do. Finding them
  // also waits until the memories are loaded.
  fireEvent.click((await screen.findAllByRole('button', { name: 'Bearbeiten' }))[0]!);
  fireEvent.change(screen.getByLabelText('Inhalt'), { target: { value: 'my long text' } });
  stored = [];
  await act(reloadMemories);
  expect(screen.getByDisplayValue('my long text')).toBeTruthy();
  fireEvent.click(screen.getByRole('button', { name: 'Abbrechen' }));
  // Cancelling drops the kept node. The entry is in neither place now, so the effect in the panel
  // closes it.
  expect(getState().areaPanel).toBeNull();
});

// Opens three panels in turn, for `a`, `b` and `a` again, and counts how often the service is
// asked for the list.
test('an entry added while the memories were closed opens, and the next one doesn’t reload them', async () => {
  const entry = (id: string) => ({ id, name: `entry ${id}`, description: '', content: '' }) as MemoryEntry;
  const listMemories = vi.fn(async () => [entry('a')]);
  openWorkspace({ listMemories, listMemoryLinks: async () => [] });
  render(<MemoryEntryPanel id="m:a" />);
  await screen.findByRole('heading', { name: 'entry a' });
  cleanup();
  // Deleting an entry closes its panel first.
  await reloadMemories();

  // From here on the service also has `b`, which no earlier list contained. The panel must load it
  // and not close because the entry is unknown.
  listMemories.mockResolvedValue([entry('a'), entry('b')]);
  setState({ areaPanel: 'memory:m:b' });
  const { rerender } = render(<MemoryEntryPanel key="b" id="m:b" />);
  await screen.findByRole('heading', { name: 'entry b' });
  expect(getState().areaPanel).toBe('memory:m:b');
  // The other key makes React mount a new panel in place of the old one. The heading is then
  // queried without waiting, so it must come from the list already loaded.
  rerender(<MemoryEntryPanel key="a" id="m:a" />);
  expect(screen.getByRole('heading', { name: 'entry a' })).toBeTruthy();
  expect(listMemories).toHaveBeenCalledTimes(2);
});

// The same entry is shown twice, first without and then with an organisation as the context. Only
// the words for its origin may differ.
test('an entry is attributed to the person only outside of organisations', async () => {
  const entry = { id: 'm', name: 'prices', description: '', content: '', origin: { type: 'user' } };
  openWorkspace({ listMemories: async () => [entry as MemoryEntry], listMemoryLinks: async () => [] });
  for (const [contextOrgId, words] of [
    [null, ['von dir', 'Du']],
    ['o', ['von einem Mitglied', 'Mitglieder']],
  ] as const) {
    setState({ contextOrgId, areaPanel: 'memory:m:m' });
    await act(reloadMemories);
    render(<MemoryEntryPanel id="m:m" />);
    for (const text of words) await screen.findAllByText(text, { exact: false });
    // Both rounds belong to one test, and afterEach runs too late to remove the first panel before
    // the second is rendered.
    cleanup();
  }
});
