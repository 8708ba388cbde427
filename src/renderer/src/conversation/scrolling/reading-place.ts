import type { Mark } from './marks';

/** A fold's head counts as a row: opening one must not push it out of sight. */
const ROWS = '[id^="msg-"], .bw-fold-head';
const PARTS = '.md > *, .md li, .md tr, .bw-card > *';

/** Returns the index of the first element that matches. The elements are in order, so only a few are measured. */
function firstIndex(elements: ArrayLike<Element>, matches: (edges: DOMRect) => boolean): number {
  let [low, high] = [0, elements.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (matches(elements[middle]!.getBoundingClientRect())) high = middle;
    else low = middle + 1;
  }
  return low;
}

/** Returns the rows that are at least partly visible, from the top. */
function rowsInSight(box: Element): Element[] {
  const { top, bottom } = box.getBoundingClientRect();
  const rows = box.querySelectorAll(ROWS);
  const seen: Element[] = [];
  for (let at = firstIndex(rows, (row) => row.bottom > top); at < rows.length; at += 1) {
    if (rows[at]!.getBoundingClientRect().top >= bottom) break;
    seen.push(rows[at]!);
  }
  return seen;
}

/** Returns the id of the message in the middle of the visible ones. */
export function messageInSight(box: Element): string | null {
  const ids = rowsInSight(box).flatMap(({ id }) => (id.startsWith('msg-') ? id.slice(4) : []));
  return ids[ids.length >> 1] ?? null;
}

export interface ReadingPlace {
  /** The part of a message at the list's upper edge. It may begin further up. */
  first: Mark;
  /** The parts that begin in sight. Some may be removed before the place is restored. */
  begun: Mark[];
}

/** Returns where the text is that the person reads. */
export function readingPlace(box: Element, markOf: (part: Element) => Mark): ReadingPlace | null {
  const { top, bottom } = box.getBoundingClientRect();
  const [row, ...others] = rowsInSight(box);
  if (!row) return null;
  // A row that hasn't been rendered yet has no parts, only an estimated height.
  const parts = row.checkVisibility({ contentVisibilityAuto: true }) ? row.querySelectorAll(PARTS) : [];
  const next = firstIndex(parts, (part) => part.top >= top);
  const first = markOf(parts[next - 1] ?? row);
  const begun = [first, ...(parts[next] ? [markOf(parts[next])] : []), ...others.map((one) => markOf(one))];
  return { first, begun: begun.filter(({ offset }) => offset >= top && offset < bottom) };
}
