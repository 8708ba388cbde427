import { isFocusFree } from 'bolm-ui/return-focus';
import { type KeyboardEvent, type RefObject, useEffect, useRef } from 'react';
import { isCursorLeft } from '@/store/late-places';

const ROW = '[data-row]';

const rowsOf = (list: HTMLElement) => [...list.querySelectorAll<HTMLElement>(ROW)];

/** Touches only rows that change: a list holds hundreds, and this runs whenever it is drawn. */
function makeTabStop(list: HTMLElement, stop: HTMLElement | null): void {
  for (const row of list.querySelectorAll<HTMLElement>(`${ROW}:not([tabindex="-1"])`)) {
    if (row !== stop) row.tabIndex = -1;
  }
  if (stop && stop.getAttribute('tabindex') !== '0') stop.tabIndex = 0;
}

const isAfter = (element: Node, row: HTMLElement) =>
  Boolean(row.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING);

/** The row an element belongs to: itself, or the last one before it, as with a control beside its row. */
const isRowOf = (element: Node) => (row: HTMLElement) => row.contains(element) || isAfter(element, row);

/** Who works through a list by keyboard goes on with the next `data-row` when theirs is done and gone. */
export function useLostFocus(list: RefObject<HTMLElement | null>): void {
  const last = useRef<{ element: Node; rows: HTMLElement[]; at: number } | null>(null);
  const note = useRef((event: FocusEvent) => {
    const element = event.target as Node;
    const rows = list.current ? rowsOf(list.current) : [];
    last.current = { element, rows, at: rows.findLastIndex(isRowOf(element)) };
  });
  useEffect(() => {
    // Adding the same listener again changes nothing.
    list.current?.addEventListener('focusin', note.current);
    const lost = last.current;
    if (!lost || lost.element.isConnected) return;
    last.current = null;
    // A menu that closes with its row gives the focus back first.
    setTimeout(() => {
      if (!list.current || lost.at < 0 || !isFocusFree() || isCursorLeft()) return;
      const { rows, at } = lost;
      const isThere = (row: HTMLElement) => row.isConnected;
      const before = rows.slice(0, at).findLast(isThere);
      // Those that followed may have gone as well, and others have come.
      const next =
        rows.slice(at, at + 2).find(isThere) ??
        rowsOf(list.current).find((row) => !before || isAfter(row, before)) ??
        before;
      // What was too far away to be drawn may hold its rows by now (`NearRows`).
      (next?.matches(ROW) ? next : next?.querySelector<HTMLElement>(ROW))?.focus();
    });
  });
}

/**
 * Makes a list of any length one Tab stop: arrows, Home and End move between the elements marked `data-row`.
 * Tab comes in at the current one, else where it left. `grid` lets the arrows to the sides move as well.
 */
export function useRowFocus(list: RefObject<HTMLElement | null>, { grid = false } = {}) {
  useLostFocus(list);
  useEffect(() => {
    if (!list.current) return;
    const row = (state: string) => list.current!.querySelector<HTMLElement>(ROW + state);
    // To search for it would go through the whole list each time the focus is elsewhere.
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
    // What was too far away to be drawn has drawn its rows, and passed the focus on to one of them (`NearRows`).
    const edge = { Home: 0, End: -1 }[event.key];
    if (edge !== undefined) rowsOf(list.current).at(edge)!.focus();
    makeTabStop(list.current, next.matches(ROW) ? next : (document.activeElement as HTMLElement));
  };
}
