import { hashText } from 'bolm-ui/hash-text';
import { type FocusEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';

const AHEAD_PX = 800;
/** The average number of rows in a group, which are rendered together. */
const GROUP = 20;

function isInSight(element: HTMLElement): boolean {
  const { top, bottom } = element.getBoundingClientRect();
  return top < innerHeight && bottom >= 0;
}

interface NearGroupProps {
  /** The number of rows in the group. */
  count: number;
  /** The assumed height of a row in pixels, until the group has been rendered. */
  height: number;
  /** Renders the group from the start, even outside the view. */
  first: boolean;
  /** Keeps the group rendered, even outside the view. Undefined if its rows can be focused with the keyboard. */
  needed: boolean | undefined;
  children: () => ReactNode;
}

function NearGroup({ count, height, first, needed, children }: NearGroupProps) {
  const box = useRef<HTMLDivElement>(null);
  const [near, setNear] = useState(first);
  const [known, setKnown] = useState(height);
  // Rows that come into view because the list has changed, for example by a filter, are rendered in the same frame.
  useLayoutEffect(() => {
    if (!near && isInSight(box.current!)) setNear(true);
  });
  // Dragging the scroll bar can move further in one frame than is rendered ahead. The observer reports that too late.
  useEffect(() => {
    if (near) return;
    const renderIfInSight = () => isInSight(box.current!) && flushSync(() => setNear(true));
    window.addEventListener('scroll', renderIfInSight, true);
    return () => window.removeEventListener('scroll', renderIfInSight, true);
  }, [near]);
  useEffect(() => {
    const element = box.current!;
    const observer = new IntersectionObserver(
      (entries) => {
        const isNear = entries.at(-1)!.isIntersecting;
        // Keeps the group that has the focus or the list's Tab stop, so that neither gets lost when it scrolls away.
        const leadsHere = element.contains(document.activeElement) || element.querySelector('[tabindex="0"]');
        if (!isNear && leadsHere) return;
        if (!isNear && element.childElementCount > 0) setKnown(element.offsetHeight / count);
        setNear(isNear);
      },
      // Applies to whichever ancestor scrolls: the column or the page.
      { scrollMargin: `${AHEAD_PX}px 0px` },
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, [count]);
  // `useRowFocus` has already chosen the list's Tab stop. It doesn't notice rows that are rendered later.
  useEffect(() => {
    if (!near) return;
    for (const row of box.current!.querySelectorAll<HTMLElement>('[data-row]:not([tabindex])'))
      row.tabIndex = -1;
  }, [near]);
  if (near || needed) return <div ref={box}>{children()}</div>;

  /** Until it is rendered, the group acts as one row of `useRowFocus`. On focus, it renders and focuses a real row. */
  const renderOnFocus = ({ relatedTarget }: FocusEvent) => {
    flushSync(() => setNear(true));
    const rows = [...box.current!.querySelectorAll<HTMLElement>('[data-row]')];
    const fromBelow =
      relatedTarget && box.current!.compareDocumentPosition(relatedTarget) & Node.DOCUMENT_POSITION_FOLLOWING;
    // If nothing had the focus, it returns here after a menu, and the person may have scrolled on since.
    rows.at(fromBelow ? -1 : 0)?.focus({ preventScroll: !relatedTarget });
  };
  const passesFocusOn = needed === undefined && { 'data-row': true, tabIndex: -1, onFocus: renderOnFocus };
  return <div ref={box} style={{ height: known * count }} {...passesFocusOn} />;
}

interface Item {
  id: string;
}

/** Groups items by their ids alone, so that adding or removing some keeps the other groups and the focus in them. */
function inGroups<T extends Item>(items: readonly T[]): [key: string, group: T[]][] {
  const groups: [string, T[]][] = [];
  for (const item of items) {
    const begins = hashText(item.id) % GROUP === 0;
    if (begins || groups.length === 0) groups.push([begins ? item.id : 'first', []]);
    groups.at(-1)![1].push(item);
  }
  return groups;
}

interface NearRowsProps<T extends Item> {
  items: readonly T[];
  /** The assumed height of a row in pixels, until it has been rendered. */
  height: number;
  /** Renders the first rows from the start, even outside the view. */
  first?: boolean;
  /** The selected row, which is always rendered. Only for lists whose rows don't take the focus. */
  neededId?: string;
  /** Renders one group of consecutive items. */
  children: (items: readonly T[]) => ReactNode;
}

/** Renders only the rows in or near the view, because thousands of rows would slow down every change. */
export const NearRows = <T extends Item>({
  items,
  height,
  first = false,
  neededId,
  children,
}: NearRowsProps<T>) =>
  inGroups(items).map(([key, group], i) => (
    <NearGroup
      key={key}
      first={first && i === 0}
      needed={neededId === undefined ? undefined : group.some(({ id }) => id === neededId)}
      count={group.length}
      height={height}
    >
      {() => children(group)}
    </NearGroup>
  ));
