import { type KeyboardEvent, type RefObject, useEffect } from 'react';

const ROWS = '[data-row]';
const rowsOf = (list: HTMLElement) => [...list.querySelectorAll<HTMLElement>(ROWS)];

function makeTabStop(rows: HTMLElement[], stop: HTMLElement | undefined): void {
  for (const row of rows) row.tabIndex = row === stop ? 0 : -1;
}

/**
 * Makes a list of any length one Tab stop: arrows, Home and End move between the elements marked `data-row`.
 * Tab comes in at the current one.
 */
export function useRowFocus(list: RefObject<HTMLElement | null>) {
  useEffect(() => {
    if (!list.current) return;
    const rows = rowsOf(list.current);
    const stop = rows.find((row) => row === document.activeElement) ?? rows.find((row) => row.ariaCurrent);
    makeTabStop(rows, stop ?? rows[0]);
  });

  return (event: KeyboardEvent<HTMLElement>) => {
    if (event.altKey || event.ctrlKey || event.metaKey || !list.current) return;
    const rows = rowsOf(list.current);
    const at = rows.indexOf(event.target as HTMLElement);
    if (at < 0) return;
    const next = { ArrowDown: rows[at + 1], ArrowUp: rows[at - 1], Home: rows[0], End: rows.at(-1) }[
      event.key
    ];
    if (!next) return;
    event.preventDefault();
    makeTabStop(rows, next);
    next.focus();
  };
}
