// @vitest-environment happy-dom

import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { afterEach, expect, test, vi } from 'vitest';
import type { CustomTerm } from '@/lib/records/pseudonyms';
import { setLanguage } from '@/lib/texts/translate';
import { openWorkspace } from '@/store/testing/workspace';
import { PrivacyTermsList } from './terms-list';
import { useCustomTerms } from './use-custom-terms';
import '../texts';

afterEach(cleanup);

/**
 * Uses the real `useCustomTerms` hook instead of fixed terms, so the tests also cover loading and
 * reloading the list.
 */
const List = () => <PrivacyTermsList orgId="o" canAdmin terms={useCustomTerms('o')} />;

test('a term that was saved is listed even if the response got lost', async () => {
  setLanguage('en');
  const term = (entity_value: string): CustomTerm => ({ id: entity_value, entity_value, entity_type: 'PER' });
  const listPrivacyEntities = vi.fn(async () => [term('Otter')]);
  const createPrivacyEntity = vi.fn(async () => {
    // The service has stored the term although the request fails right after, so each later
    // listing contains it.
    listPrivacyEntities.mockResolvedValue([term('Kranich'), term('Otter')]);
    throw new Error('offline');
  });
  openWorkspace({ listPrivacyEntities, createPrivacyEntity });
  render(<List />);
  fireEvent.click(await screen.findByRole('button', { name: /add term/i }));
  fireEvent.change(screen.getByRole('textbox', { name: 'Term' }), { target: { value: 'Kranich' } });
  fireEvent.click(screen.getByRole('button', { name: 'Add' }));
  // `create` throws before it adds the row itself, so the new row has to come from loading the
  // list again.
  expect(await screen.findByText('Kranich')).toBeTruthy();
});

test('a removed term can be copied if it can’t be restored', async () => {
  setLanguage('en');
  // Replaces the clipboard call, so the test can read what would have been copied.
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  openWorkspace({
    listPrivacyEntities: async () => [{ id: 't', entity_value: 'Kranich', entity_type: 'PER' }],
    deletePrivacyEntity: async () => {},
    // Undo works by creating the term again. With this failure it can't, and the person is left
    // with the toast that offers the text.
    createPrivacyEntity: async () => Promise.reject(new Error('offline')),
  });
  render(
    <>
      <List />
      <ToastHost />
    </>,
  );
  // Waits for each element, because the menu, the undo toast and the failure toast appear one
  // after the other.
  const press = async (role: string, name: string) =>
    fireEvent.click(await screen.findByRole(role, { name }));
  fireEvent.keyDown(await screen.findByRole('button', { name: /Kranich/ }), { key: 'Enter' });
  await press('menuitem', 'Remove');
  await press('button', 'Undo');
  await press('button', 'Copy text');
  expect(writeText).toHaveBeenCalledWith('Kranich');
});
