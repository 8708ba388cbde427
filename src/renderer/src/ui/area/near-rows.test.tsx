// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useRef } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { useRowFocus } from '../row-focus';
import { NearRows } from './near-rows';

afterEach(cleanup);

/**
 * Connects `NearRows` to `useRowFocus` as a real list does. The rows need `data-row`, by which
 * groups find the row to focus.
 */
function List({ ids }: { ids: string[] }) {
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list);
  return (
    <div ref={list} role="toolbar" onKeyDown={moveFocus}>
      <NearRows items={ids.map((id) => ({ id }))} height={40}>
        {(near) =>
          near.map(({ id }) => (
            <button key={id} type="button" data-row>
              {id}
            </button>
          ))
        }
      </NearRows>
    </div>
  );
}

const ids = Array.from({ length: 200 }, (_, n) => `row-${n}`);

// The groups depend on the ids alone, so a row added above must not shift the others into
// different groups. In the second case the list grows from 10 to 30 rows, and its last group may
// gain some of them.
test.each([
  ['above', ids, ['new', ...ids]],
  ['at the end of a short list', ids.slice(30, 40), ids.slice(30, 60)],
])('adding rows %s keeps the elements of all other rows', (_where, shown, next) => {
  const { container, rerender } = render(<List ids={shown} />);
  const before = [...container.querySelectorAll('button')];
  expect(before).toHaveLength(shown.length);
  rerender(<List ids={next} />);
  expect(before.filter((row) => !row.isConnected)).toEqual([]);
});

test('the focus moves to the next row when the focused one is removed', async () => {
  const { rerender } = render(<List ids={ids} />);
  // Removes the first row 50 times while it has the focus, so that the removal also crosses from
  // one group into the next wherever a group ends within these rows.
  for (const [at, id] of ids.slice(0, 50).entries()) {
    screen.getByText(id).focus();
    rerender(<List ids={ids.slice(at + 1)} />);
    await waitFor(() => expect(document.activeElement?.textContent).toBe(ids[at + 1]));
  }
});

test('Home and End focus the first and last row even if those weren’t rendered', () => {
  // Places every element 10,000 pixels down, out of sight, so the groups start as empty boxes that
  // only carry `data-row`.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 10_000, 100, 40));
  const { container } = render(<List ids={ids} />);
  expect(container.querySelector('button')).toBeNull();
  container.querySelectorAll<HTMLElement>('[data-row]')[3]!.focus();
  const press = (key: string) => {
    fireEvent.keyDown(document.activeElement!, { key });
    return document.activeElement?.textContent;
  };
  expect([press('Home'), press('End')]).toEqual([ids[0], ids.at(-1)]);
});

test('a list doesn’t scroll when it gets the focus back after a menu', () => {
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 10_000, 100, 40));
  const { container } = render(<List ids={ids} />);
  const focus = vi.spyOn(HTMLElement.prototype, 'focus');
  // Nothing had the focus before, so the event has no `relatedTarget`. The box then renders its
  // group and passes the focus to the first row, again without scrolling.
  container.querySelector<HTMLElement>('[data-row]')!.focus({ preventScroll: true });
  expect(document.activeElement?.textContent).toBe(ids[0]);
  expect(focus.mock.lastCall).toEqual([{ preventScroll: true }]);
  focus.mockRestore();
});

test('rows are rendered in the same frame in which they scroll into view', () => {
  const place = vi.spyOn(Element.prototype, 'getBoundingClientRect');
  place.mockReturnValue(new DOMRect(0, 10_000, 100, 40));
  const { container } = render(<List ids={ids} />);
  place.mockReturnValue(new DOMRect(0, 0, 100, 40));
  // A scroll event doesn't bubble, so it reaches the window only because the groups listen in the
  // capture phase. The rows are expected right away, without waiting, which relies on `flushSync`.
  container.dispatchEvent(new Event('scroll'));
  expect(container.querySelectorAll('button')).toHaveLength(200);
});
