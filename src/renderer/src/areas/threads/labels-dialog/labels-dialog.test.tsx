// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LabelsDialog } from './labels-dialog';
import '../texts';

/**
 * vi.hoisted runs this before the hoisted vi.mock factory and the imports, so the mocks exist when
 * the dialog's modules first load the store.
 */
const labels = vi.hoisted(() => ({
  loadThreadLabels: vi.fn(),
  renameThreadLabel: vi.fn(),
  mergeThreadLabels: vi.fn(),
  deleteThreadLabels: vi.fn(),
  // A plain function, so vi.resetAllMocks leaves it alone. If it returned false, the dialog would
  // open in filter mode and no row could be renamed.
  canEditLabels: () => true,
}));
vi.mock('@/store/inbox/labels', () => labels);

const onApply = vi.fn();
const onClose = vi.fn();

beforeEach(async () => {
  // This also removes the answers that a test has set, so the answer to the first load must be
  // given again before rendering.
  vi.resetAllMocks();
  labels.loadThreadLabels.mockResolvedValue([
    { label: 'Rechnung', count: 5 },
    { label: 'Design', count: 2 },
  ]);
  // The pick is in lower case while the loaded label is 'Design', so the tests depend on comparing
  // labels without regard to case.
  render(<LabelsDialog mode="manage" picked={['design']} onApply={onApply} onClose={onClose} />);
  await screen.findByText('Rechnung');
});
afterEach(cleanup);

const search = () => screen.getByRole('combobox');
const pressEscape = () => fireEvent.keyDown(document.activeElement ?? document.body, { key: 'Escape' });

async function rename(label: string, name: string) {
  fireEvent.doubleClick(screen.getByText(label));
  const field = await screen.findByRole('textbox', { name: `Neuer Name für „${label}“` });
  fireEvent.change(field, { target: { value: name } });
  fireEvent.keyDown(field, { key: 'Enter' });
}

/**
 * The picks are only handed out through onApply, so this switches to filter mode, applies, and
 * reads the last call.
 */
const applied = () => {
  fireEvent.click(screen.getByRole('radio', { name: 'Filtern' }));
  fireEvent.keyDown(search(), { key: 'Enter', ctrlKey: true });
  return onApply.mock.lastCall?.[0];
};

test('Escape cancels the innermost step first, and nothing while a change is running', async () => {
  fireEvent.change(search(), { target: { value: 'des' } });
  // Calling finish settles the rename later, which keeps the dialog busy for as long as the test
  // needs.
  let finish = (_answer: object) => {};
  labels.renameThreadLabel.mockReturnValue(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  await rename('Design', 'Entwurf');
  pressEscape();
  expect(screen.getByDisplayValue('Entwurf')).toBeTruthy();
  finish({ label: 'Entwurf' });
  await screen.findByText('Umbenannt in „Entwurf“');

  // The mocked load still answers with 'Design' after the rename, so the row is there to be
  // renamed again. From here each Escape takes one step: the rename, then the search, then the
  // dialog.
  fireEvent.doubleClick(screen.getByText('Design'));
  pressEscape();
  await waitFor(() => expect(screen.queryByDisplayValue('Design')).toBeNull());
  expect(search()).toHaveProperty('value', 'des');
  pressEscape();
  await waitFor(() => expect(search()).toHaveProperty('value', ''));
  expect(onClose).not.toHaveBeenCalled();
  pressEscape();
  expect(onClose).toHaveBeenCalledOnce();
});

test('a rename and its undo also apply to the picked labels', async () => {
  labels.renameThreadLabel.mockImplementation(async (_old, label) => ({ label }));
  await rename('Design', 'Entwurf');
  fireEvent.click(await screen.findByRole('button', { name: 'Rückgängig' }));
  await waitFor(() => expect(labels.renameThreadLabel).toHaveBeenLastCalledWith('Entwurf', 'Design'));
  // One load on mount, one after the rename and one after the undo. Waiting for the third makes
  // sure that the undo has already updated the picks.
  await waitFor(() => expect(labels.loadThreadLabels).toHaveBeenCalledTimes(3));
  expect(applied()).toEqual(['Design']);
});

test('the error about a rename disappears when the person cancels it', async () => {
  labels.renameThreadLabel.mockRejectedValue(new Error('No room'));
  await rename('Design', 'Entwurf');
  await screen.findByRole('alert');
  fireEvent.click(screen.getAllByRole('button', { name: 'Abbrechen' })[0]!);
  expect(screen.queryByRole('alert')).toBeNull();
});

test('a rename that merged two labels offers no undo', async () => {
  // The answer has the spelling of the existing label, not the typed one. It matches a row other
  // than 'Design', so the rename counts as a merge.
  labels.renameThreadLabel.mockResolvedValue({ label: 'Rechnung' });
  await rename('Design', 'rechnung');
  await screen.findByText('Umbenannt in „Rechnung“');
  expect(screen.queryByRole('button', { name: 'Rückgängig' })).toBeNull();
  expect(applied()).toEqual(['Rechnung']);
});

test('a failed rename shows the reason and keeps the typed name', async () => {
  // After a failure, rename returns before it closes the row, so the text in the row's own state
  // survives.
  labels.renameThreadLabel.mockRejectedValue(new Error('Vergeben'));
  await rename('Design', 'Entwurf');
  expect((await screen.findByRole('alert')).textContent).toContain('Vergeben');
  expect(screen.getByDisplayValue('Entwurf')).toBeTruthy();
});
