/** A row and its distance below the window's upper edge: a notice above the list moves the list, but not its text. */
export interface RowPosition {
  row: Element;
  offset: number;
  /** Whether the row began above the list's upper edge. */
  cut?: boolean;
}

/** A fold's head counts as a row: opening one must not push it out of sight. */
const ROWS = '[id^="msg-"], .bw-fold-head';

export const offsetOf = (row: Element): number => row.getBoundingClientRect().top;

/** Returns the rows that are at least partly visible, from the top. */
export function rowsInSight(box: Element, list = box): RowPosition[] {
  const edge = box.getBoundingClientRect();
  const rows = list.querySelectorAll(ROWS);
  // The rows are in order, so a binary search finds the first without measuring them all.
  let [low, high] = [0, rows.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (rows[middle]!.getBoundingClientRect().bottom > edge.top) high = middle;
    else low = middle + 1;
  }
  const seen: RowPosition[] = [];
  for (let row = rows[low]; row; row = rows[++low]) {
    const offset = offsetOf(row);
    if (offset >= edge.bottom) break;
    seen.push({ row, offset, cut: offset < edge.top });
  }
  return seen;
}

/** Returns the id of the message in the middle of the visible ones. */
export function messageInSight(box: Element): string | null {
  const ids = rowsInSight(box).flatMap(({ row: { id } }) => (id.startsWith('msg-') ? id.slice(4) : []));
  return ids[ids.length >> 1] ?? null;
}

/** Returns the row to keep in place, preferably one whose top is visible: others may still grow out of sight. */
const anchorOf = (rows: readonly RowPosition[]): RowPosition | undefined => {
  const there = rows.filter(({ row }) => row.isConnected);
  return there.find(({ cut }) => !cut) ?? there[0];
};

/** The last noted scroll position and visible rows of each list. */
const seen = new WeakMap<Element, { top: number; rows: readonly RowPosition[] }>();

export const notePlace = (box: Element): void =>
  void seen.set(box, { top: box.scrollTop, rows: rowsInSight(box) });

/** Notes the new place after a scroll event, unless this module has itself scrolled there. */
export function followReader(box: Element): void {
  if (box.scrollTop !== seen.get(box)?.top) notePlace(box);
}

/** Scrolls so that these rows are back in the places that were noted. */
export function restorePlace(box: Element, rows: readonly RowPosition[]): void {
  // Reading the position makes the browser apply its own scroll anchoring first. If that was enough, nothing is
  // written, since writing would end a smooth scroll.
  void box.scrollTop;
  const anchor = anchorOf(rows);
  const moved = anchor ? offsetOf(anchor.row) - anchor.offset : 0;
  if (Math.abs(moved) >= 0.5) box.scrollTop += moved;
  // Stays anchored to the same rows, because new rows above may still change their height when they are rendered.
  seen.set(box, { top: box.scrollTop, rows: anchor ? rows : rowsInSight(box) });
}

/**
 * Restores the reader's place after sizes have changed. If the scroll position has changed too, something else has
 * already moved the list, and its new place is noted.
 */
export function holdPlace(box: Element): void {
  const last = seen.get(box);
  if (last && box.scrollTop === last.top) restorePlace(box, last.rows);
  else notePlace(box);
}
