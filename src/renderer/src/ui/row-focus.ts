import { isFocusFree } from 'bolm-ui/return-focus';
import { type KeyboardEvent, type RefObject, useEffect, useRef } from 'react';
import { isAutoFocusPrevented } from '@/store/place/focus';

const ROW = '[data-row]';

const rowsOf = (list: HTMLElement) => [...list.querySelectorAll<HTMLElement>(ROW)];

/** Makes `stop` the list's only Tab stop. Changes as few rows as possible, because this runs on every render. */
function makeTabStop(list: HTMLElement, stop: HTMLElement | null): void {
  for (const row of list.querySelectorAll<HTMLElement>(`${ROW}:not([tabindex="-1"])`)) {
    if (row !== stop) row.tabIndex = -1;
  }
  if (stop && stop.getAttribute('tabindex') !== '0') stop.tabIndex = 0;
}

const isAfter = (element: Node, row: HTMLElement) =>
  Boolean(row.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING);

/** Matches rows that contain the element or come before it. The last match is the row that the element belongs to. */
const isRowOf = (element: Node) => (row: HTMLElement) => row.contains(element) || isAfter(element, row);

/** Focuses the next `data-row` when the focused one is removed, so that the person can continue by keyboard. */
export function useLostFocus(list: RefObject<HTMLElement | null>): void {
  const last = useRef<{ element: Node; rows: HTMLElement[]; at: number } | null>(null);
  const note = useRef((event: FocusEvent) => {
    const element = event.target as Node;
    const rows = list.current ? rowsOf(list.current) : [];
    last.current = { element, rows, at: rows.findLastIndex(isRowOf(element)) };
  });
  useEffect(() => {
    // Runs after every render. Adding the same listener again has no effect.
    list.current?.addEventListener('focusin', note.current);
    const lost = last.current;
    if (!lost || lost.element.isConnected) return;
    last.current = null;
    // Delayed, because a menu that closes together with its row returns the focus first.
    setTimeout(() => {
      if (!list.current || lost.at < 0 || !isFocusFree() || isAutoFocusPrevented()) return;
      const { rows, at } = lost;
      const isThere = (row: HTMLElement) => row.isConnected;
      const before = rows.slice(0, at).findLast(isThere);
      // The rows that followed may have been removed as well, and new ones may have been added.
      const next =
        rows.slice(at, at + 2).find(isThere) ??
        rowsOf(list.current).find((row) => !before || isAfter(row, before)) ??
        before;
      // A placeholder of `NearRows` may have rendered its rows in the meantime.
      const row = next?.matches(ROW) ? next : next?.querySelector<HTMLElement>(ROW);
      // Without scrolling, because the person may have scrolled on since.
      row?.focus({ preventScroll: true });
    });
  });
}

/**
 * Makes a list a single Tab stop, in which the arrows, Home and End move between the elements marked `data-row`. Tab
 * leads to the current one, or else to the last one that had the focus. `grid` enables the left and right arrows too.
 */
export function useRowFocus(list: RefObject<HTMLElement | null>, { grid = false } = {}) {
  useLostFocus(list);
  useEffect(() => {
    if (!list.current) return;
    const row = (state: string) => list.current!.querySelector<HTMLElement>(ROW + state);
    // Not `querySelector(':focus')`, which would search the whole list whenever the focus is elsewhere.
    const focused = document.activeElement;
    const inFocus = focused instanceof HTMLElement && focused.matches(ROW) && list.current.contains(focused);
    const chosen = row(':is([aria-current], [aria-pressed="true"])');
    makeTabStop(list.current, (inFocus ? focused : null) ?? chosen ?? row('[tabindex="0"]') ?? row(''));
  });

  return (event: KeyboardEvent<HTMLElement>) => {
    if (event.altKey || event.ctrlKey || event.metaKey || !list.current) return;
    const rows = rowsOf(list.current);
    const at = rows.indexOf(event.target as HTMLElement);
    if (at < 0) return;
    const next = {
      ArrowDown: rows[at + 1],
      ArrowUp: rows[at - 1],
      ...(grid && { ArrowRight: rows[at + 1], ArrowLeft: rows[at - 1] }),
      Home: rows[0],
      End: rows.at(-1),
    }[event.key];
    if (!next) return;
    event.preventDefault();
    next.focus();
    // If `next` was a placeholder of `NearRows`, it has now rendered its rows and focused one of them.
    const edge = { Home: 0, End: -1 }[event.key];
    if (edge !== undefined) rowsOf(list.current).at(edge)!.focus();
    makeTabStop(list.current, next.matches(ROW) ? next : (document.activeElement as HTMLElement));
  };
}
