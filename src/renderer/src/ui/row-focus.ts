import { type KeyboardEvent, type RefObject, useEffect } from 'react';

const ROW = '[data-row]';

/** Touches only rows that change: a list holds hundreds, and this runs whenever it is drawn. */
function makeTabStop(list: HTMLElement, stop: HTMLElement | null): void {
  for (const row of list.querySelectorAll<HTMLElement>(`${ROW}:not([tabindex="-1"])`)) {
    if (row !== stop) row.tabIndex = -1;
  }
  if (stop && stop.getAttribute('tabindex') !== '0') stop.tabIndex = 0;
}

/**
 * Makes a list of any length one Tab stop: arrows, Home and End move between the elements marked `data-row`.
 * Tab comes in at the current one.
 */
export function useRowFocus(list: RefObject<HTMLElement | null>) {
  useEffect(() => {
    if (!list.current) return;
    const row = (state: string) => list.current!.querySelector<HTMLElement>(ROW + state);
    makeTabStop(list.current, row(':focus') ?? row('[aria-current]') ?? row(''));
  });

  return (event: KeyboardEvent<HTMLElement>) => {
    if (event.altKey || event.ctrlKey || event.metaKey || !list.current) return;
    const rows = [...list.current.querySelectorAll<HTMLElement>(ROW)];
    const at = rows.indexOf(event.target as HTMLElement);
    if (at < 0) return;
    const next = { ArrowDown: rows[at + 1], ArrowUp: rows[at - 1], Home: rows[0], End: rows.at(-1) }[
      event.key
    ];
    if (!next) return;
    event.preventDefault();
    makeTabStop(list.current, next);
    next.focus();
  };
}
