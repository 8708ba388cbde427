import { hashText } from 'bolm-ui/critter/hash';
import { type FocusEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';

const AHEAD_PX = 800;
/** So many rows come and go together, more or less. */
const GROUP = 20;

function isInSight(element: HTMLElement): boolean {
  const { top, bottom } = element.getBoundingClientRect();
  return top < innerHeight && bottom >= 0;
}

interface NearGroupProps {
  /** How many rows it holds. */
  count: number;
  /** So high one is thought to be until it has been drawn. */
  height: number;
  /** Drawn from the start, wherever it stands. */
  first: boolean;
  /** Drawn as long as this holds, wherever it stands. Undefined where the focus moves through the rows. */
  needed: boolean | undefined;
  children: () => ReactNode;
}

function NearGroup({ count, height, first, needed, children }: NearGroupProps) {
  const box = useRef<HTMLDivElement>(null);
  const [near, setNear] = useState(first);
  const [known, setKnown] = useState(height);
  // What comes in sight with a change of the list, as at first or with another filter, is there with the same picture.
  useLayoutEffect(() => {
    if (!near && isInSight(box.current!)) setNear(true);
  });
  // Who drags the scroll bar comes farther in one picture than is drawn ahead, and the observer tells of it after that.
  useEffect(() => {
    if (near) return;
    const look = () => isInSight(box.current!) && flushSync(() => setNear(true));
    window.addEventListener('scroll', look, true);
    return () => window.removeEventListener('scroll', look, true);
  }, [near]);
  useEffect(() => {
    const element = box.current!;
    const observer = new IntersectionObserver(
      (entries) => {
        const isNear = entries.at(-1)!.isIntersecting;
        // Who scrolls away from the row they are at finds it again, and Tab still leads into the list.
        const leadsHere = element.contains(document.activeElement) || element.querySelector('[tabindex="0"]');
        if (!isNear && leadsHere) return;
        if (!isNear && element.childElementCount > 0) setKnown(element.offsetHeight / count);
        setNear(isNear);
      },
      // Counts for whatever scrolls around it: the column or the page.
      { scrollMargin: `${AHEAD_PX}px 0px` },
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, [count]);
  // The list has named the one row that Tab leads to, and hears nothing of those that come later.
  useEffect(() => {
    if (!near) return;
    for (const row of box.current!.querySelectorAll<HTMLElement>('[data-row]:not([tabindex])'))
      row.tabIndex = -1;
  }, [near]);
  if (near || needed) return <div ref={box}>{children()}</div>;

  /** Keys that move through the list take what isn't drawn for a row, and land on one of its own. */
  const drawForFocus = ({ relatedTarget }: FocusEvent) => {
    flushSync(() => setNear(true));
    const rows = [...box.current!.querySelectorAll<HTMLElement>('[data-row]')];
    const fromBelow =
      relatedTarget && box.current!.compareDocumentPosition(relatedTarget) & Node.DOCUMENT_POSITION_FOLLOWING;
    rows.at(fromBelow ? -1 : 0)?.focus();
  };
  const passesFocusOn = needed === undefined && { 'data-row': true, tabIndex: -1, onFocus: drawForFocus };
  return <div ref={box} style={{ height: known * count }} {...passesFocusOn} />;
}

interface Item {
  id: string;
}

/** An item begins a group or doesn't, whatever comes or goes around it: the other rows stay, and the focus in them. */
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
  /** So high one is thought to be until it has been drawn. */
  height: number;
  /** The first of them are needed before anybody can see them. */
  first?: boolean;
  /** In a list that leaves the focus elsewhere: the row that keys have led to. */
  neededId?: string;
  /** Draws some that follow each other. */
  children: (items: readonly T[]) => ReactNode;
}

/** A list of any length: thousands of rows would slow every change, so only those in sight or near it are drawn. */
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
