import { type FocusEvent, type KeyboardEvent, type Ref, type RefObject, useMemo } from 'react';
import { rowsInSight } from '../scrolling/reading-place';

/** What the arrows reach. A message on its way is left out: its row goes soon, and would take the focus along. */
const ROW = '.msg[id], .msg[data-pending=false], .bw-fold-head';
const STOPS = 'a[href], button:not([disabled]), input, textarea, summary, [tabindex="0"]';

/** What uses the arrows itself. */
const OWN_ARROWS = 'input, textarea, [role=menu], [role=dialog], .bw-scroll';

/** Elements that a Tab would reach, in order, and the one that has the focus. */
const stopsIn = (row: Element) =>
  [...row.querySelectorAll<HTMLElement>(`${STOPS}, :focus`)].filter(
    (element) =>
      element === document.activeElement ||
      (element.tabIndex >= 0 && element.checkVisibility({ visibilityProperty: true })),
  );

/**
 * The list is one stop for Tab: the message where the person was last, or the newest once that is out of sight. The
 * arrows go from message to message, Tab goes through what the message offers and then leaves the list.
 */
export function useRowKeys(list: RefObject<HTMLElement | null>) {
  return useMemo(() => {
    let current: Element | null = null;
    let leaving = false;
    const rows = () => [...(list.current?.querySelectorAll(ROW) ?? [])];
    const isInSight = (row: Element) => {
      const box = row.closest('[data-scroll-box]');
      return !box || rowsInSight(box).some((seen) => seen.row === row);
    };
    const focusRow = (row: Element | null | undefined) => {
      if (!(row instanceof HTMLElement)) return;
      // Only for the keyboard: a click on a message must not give it the focus.
      row.tabIndex = -1;
      row.focus();
      row.scrollIntoView({ block: 'nearest' });
      row.addEventListener('blur', () => row.removeAttribute('tabindex'), { once: true });
    };

    const onKeyDown = (event: KeyboardEvent) => {
      const target = event.target as HTMLElement;
      const row = target.closest(ROW);
      if (!row || event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey) return;
      if (event.key === 'Tab') {
        const stops = [row, ...stopsIn(row)];
        const at = stops.indexOf(target);
        const next = stops[at + (event.shiftKey ? -1 : 1)];
        if (next) return;
        // From the list's own edge the browser goes on by itself.
        leaving = true;
        const edges = list.current?.querySelectorAll<HTMLElement>('[data-list-edge]');
        edges?.[event.shiftKey ? 0 : 1]?.focus({ preventScroll: true });
        leaving = false;
        return;
      }
      const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
      const own = target.closest(OWN_ARROWS);
      if (!step || event.shiftKey || (own && row.contains(own))) return;
      const all = rows();
      const next = all[all.indexOf(row) + step];
      if (!next) return;
      event.preventDefault();
      focusRow(next);
    };
    const onFocus = (event: FocusEvent) => {
      current = (event.target as Element).closest(ROW) ?? current;
    };
    const onEdge = () => {
      if (leaving) return;
      focusRow(current?.isConnected && isInSight(current) ? current : rows().at(-1));
    };
    return { onKeyDown, onFocus, onEdge };
  }, [list]);
}

/** Where Tab comes into the list, and leaves it; never holds the focus itself. */
export const ListEdge = ({ ref, onFocus }: { ref?: Ref<HTMLSpanElement>; onFocus: () => void }) => (
  // biome-ignore lint/a11y/noNoninteractiveTabindex: it hands the focus on
  // biome-ignore lint/a11y/noStaticElementInteractions: it hands the focus on
  <span ref={ref} data-list-edge tabIndex={0} onFocus={onFocus} />
);
