import { makeFocusable } from 'bolm-ui/return-focus';
import { type FocusEvent, type KeyboardEvent, type RefObject, useMemo } from 'react';
import { isInSight, tabStops } from '@/ui/show-message';

/** Rows that the arrow keys reach. Messages being sent are left out: their rows disappear soon, with the focus. */
const ROW = '.msg[id], .msg[data-pending=false], .bw-fold-head';
const STOPS = 'a[href], button:not([disabled]), input, textarea, summary, [tabindex="0"]';

/** Elements that handle the arrow keys themselves. */
const OWN_ARROWS = 'input, textarea, [role=menu], [role=dialog], .bw-scroll';

/** Returns the elements of a row that Tab reaches, in order, including the focused one. */
const stopsIn = (row: Element) =>
  [...row.querySelectorAll<HTMLElement>(`${STOPS}, :focus`)].filter(
    (element) =>
      element === document.activeElement ||
      (element.tabIndex >= 0 && element.checkVisibility({ visibilityProperty: true })),
  );

/**
 * The list is a single Tab stop: the message that was focused or found last, or else the last one in sight. The arrow
 * keys move between messages. Tab moves through the links and buttons of a message, and then leaves the list.
 */
export function useRowKeys(list: RefObject<HTMLElement | null>) {
  return useMemo(() => {
    let leaving = false;
    const rows = () => [...(list.current?.querySelectorAll(ROW) ?? [])];
    const stopInSight = () => {
      const stop = list.current && tabStops.get(list.current);
      return stop?.isConnected && isInSight(stop) ? stop : rows().findLast(isInSight);
    };
    const focusRow = (row: Element | null | undefined) => {
      if (!(row instanceof HTMLElement)) return;
      makeFocusable(row);
      row.focus();
      row.scrollIntoView({ block: 'nearest' });
    };

    const onKeyDown = (event: KeyboardEvent) => {
      const target = event.target as HTMLElement;
      const row = target.closest(ROW);
      if (!row || event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey) return;
      const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
      const own = target.closest(OWN_ARROWS);
      const isOwn = own !== null && row.contains(own);
      const isAway = !isOwn && !isInSight(row);
      if (isAway && (event.key === 'Tab' || (step && !event.shiftKey))) {
        // The person has scrolled on, for example with Page Up. The next row would bring them back.
        const stop = stopInSight();
        if (stop) {
          event.preventDefault();
          focusRow(stop);
          return;
        }
        // The whole list is out of sight, such as a thread's first message: arrow keys scroll, and Tab leaves the list.
        if (step) return;
      }
      if (event.key === 'Tab') {
        const stops = [row, ...stopsIn(row)];
        const at = stops.indexOf(target);
        const next = stops[at + (event.shiftKey ? -1 : 1)];
        if (next && !isAway) {
          if (next !== row) return;
          // A row is focusable only while it has the focus, so the browser would go to the message before it.
          event.preventDefault();
          focusRow(row);
          return;
        }
        // From the edge of the list, the browser moves the focus to the next element outside it.
        leaving = true;
        const edges = list.current?.querySelectorAll<HTMLElement>('[data-list-edge]');
        edges?.[event.shiftKey ? 0 : 1]?.focus({ preventScroll: true });
        leaving = false;
        return;
      }
      if (!step || event.shiftKey || isOwn) return;
      const all = rows();
      const next = all[all.indexOf(row) + step];
      if (!next) return;
      event.preventDefault();
      focusRow(next);
    };
    const onFocus = (event: FocusEvent<Element, Element>) => {
      const row = event.target.closest(ROW);
      if (row) tabStops.set(event.currentTarget, row);
    };
    const onEdge = () => {
      if (leaving) return;
      focusRow(stopInSight() ?? rows().at(-1));
    };
    return { onKeyDown, onFocus, onEdge };
  }, [list]);
}

/** The element through which Tab enters and leaves the list. It passes the focus on. */
export const ListEdge = ({ onFocus }: { onFocus: () => void }) => (
  // biome-ignore lint/a11y/noNoninteractiveTabindex: it passes the focus on
  // biome-ignore lint/a11y/noStaticElementInteractions: it passes the focus on
  <span data-list-edge tabIndex={0} onFocus={onFocus} />
);
