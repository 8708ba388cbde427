// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useRef } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { useRowFocus } from './row-focus';

afterEach(cleanup);

/**
 * `aria-current` is `undefined` rather than `false` on the other rows, because React would write
 * "false" as the attribute's value and the hook's `[aria-current]` selector would match every row.
 */
function List({ rows, current }: { rows: string[]; current: string }) {
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list);
  return (
    <div ref={list} role="toolbar" onKeyDown={moveFocus}>
      {rows.map((row) => (
        <button key={row} type="button" data-row aria-current={row === current || undefined}>
          {row}
        </button>
      ))}
    </div>
  );
}

test('a list keeps a single Tab stop when rows are added while it has the focus', () => {
  const { rerender } = render(<List rows={['a', 'c', 'd']} current="c" />);
  const stops = () => screen.getAllByRole('button').filter((row) => row.tabIndex === 0);
  expect(stops().map((row) => row.textContent)).toEqual(['c']);
  stops()[0]?.focus();
  fireEvent.keyDown(document.activeElement!, { key: 'ArrowDown' });
  // The new buttons "b" and "e" have no `tabindex` and would be Tab stops by default. The focused
  // "d" takes precedence over the current "c".
  rerender(<List rows={['a', 'b', 'c', 'd', 'e']} current="c" />);
  expect(stops().map((row) => row.textContent)).toEqual(['d']);
  expect(document.activeElement?.textContent).toBe('d');
  // Without the focus in the list, the current row becomes the stop again.
  (document.activeElement as HTMLElement).blur();
  rerender(<List rows={['a', 'c']} current="a" />);
  expect(stops().map((row) => row.textContent)).toEqual(['a']);
});

test('the focus moves to the next row when the focused one is removed, without scrolling', async () => {
  const { rerender } = render(<List rows={['a', 'b', 'c']} current="" />);
  screen.getByRole('button', { name: 'b' }).focus();
  // Installed after the test's own `focus()`, so that the last recorded call is the hook's.
  const focus = vi.spyOn(HTMLElement.prototype, 'focus');
  rerender(<List rows={['a', 'c']} current="" />);
  // The hook moves the focus in a `setTimeout`, so it hasn't happened yet when `rerender` returns.
  await waitFor(() => expect(document.activeElement?.textContent).toBe('c'));
  expect(focus.mock.lastCall).toEqual([{ preventScroll: true }]);
  focus.mockRestore();
  // No row follows "c", so the focus falls back to the one before it.
  rerender(<List rows={['a']} current="" />);
  await waitFor(() => expect(document.activeElement?.textContent).toBe('a'));

  rerender(<List rows={['a', 'b', 'c', 'd']} current="" />);
  screen.getByRole('button', { name: 'c' }).focus();
  // "c" moves from index 2 to 4 without a new focus event. The old index in the new list would
  // lead to "a", so the hook has to look in the rows it noted.
  rerender(<List rows={['x', 'y', 'a', 'b', 'c', 'd']} current="" />);
  rerender(<List rows={['x', 'y', 'a', 'b', 'd']} current="" />);
  await waitFor(() => expect(document.activeElement?.textContent).toBe('d'));
  // "e" is added after "d" got the focus, so it's missing from the noted rows and must be found in
  // the list itself.
  rerender(<List rows={['x', 'y', 'a', 'b', 'd', 'e']} current="" />);
  rerender(<List rows={['x', 'y', 'a', 'b', 'e']} current="" />);
  await waitFor(() => expect(document.activeElement?.textContent).toBe('e'));
});
