// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { Dialog } from './dialog';
import { showToast, ToastHost } from './toast';

// Dialogs and toasts left in the page would be found by the queries of the next test.
afterEach(cleanup);

test('"select all" selects the text of the dialog, but works as usual in a field', () => {
  render(
    <Dialog title="Prices" onClose={() => {}}>
      <p>Lantern</p>
      <input aria-label="Search" />
    </Dialog>,
  );
  const field = screen.getByLabelText('Search');
  // `fireEvent` returns false if a handler prevented the default. True means that the field keeps
  // the browser's own "select all".
  expect(fireEvent.keyDown(field, { key: 'a', ctrlKey: true })).toBe(true);
  expect(getSelection()?.toString()).toBe('');
  // The event starts at the paragraph and bubbles up to the dialog, which handles it. The Meta key
  // must work like Ctrl.
  expect(fireEvent.keyDown(screen.getByText('Lantern'), { key: 'a', metaKey: true })).toBe(false);
  // The title `Prices` is missing because only the dialog's body is selected.
  expect(getSelection()?.toString()).toBe('Lantern');
});

test('screen readers can read a toast while a dialog is open', () => {
  // The host is in the page before the dialog opens, so it is among the content that a modal
  // dialog could hide from screen readers.
  render(<ToastHost />);
  render(<Dialog title="Prices" onClose={() => {}} />);
  act(() => showToast({ title: 'Expired', tone: 'error' }));
  // `getByRole` skips elements that are hidden from screen readers, so it fails if the dialog
  // hides the toast.
  expect(screen.getByRole('alert').textContent).toBe('Expired');
});
