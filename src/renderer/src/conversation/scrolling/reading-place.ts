/** A row and how far below the box's upper edge it stands. */
export interface Standing {
  row: Element;
  offset: number;
}

/** A fold's head counts as a row: opening one must not push it out of sight. */
const ROWS = '[id^="msg-"], .bw-fold-head';

export const offsetIn = (box: Element, row: Element): number =>
  row.getBoundingClientRect().top - box.getBoundingClientRect().top;

/** The rows that reach into the visible part, from the top. */
export function rowsInSight(box: Element, list = box): Standing[] {
  const edge = box.getBoundingClientRect();
  const rows = list.querySelectorAll(ROWS);
  // Rows stand in order, so halving finds the first without measuring them all.
  let [low, high] = [0, rows.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (rows[middle]!.getBoundingClientRect().bottom > edge.top) high = middle;
    else low = middle + 1;
  }
  const seen: Standing[] = [];
  for (let row = rows[low]; row; row = rows[++low]) {
    const { top } = row.getBoundingClientRect();
    if (top >= edge.bottom) break;
    seen.push({ row, offset: top - edge.top });
  }
  return seen;
}

/** The message in the middle of what is in sight. */
export function messageInSight(box: Element): string | null {
  const ids = rowsInSight(box).flatMap(({ row: { id } }) => (id.startsWith('msg-') ? id.slice(4) : []));
  return ids[ids.length >> 1] ?? null;
}

/** A row that begins above the edge may still grow up there, so one that stands in sight whole comes first. */
const anchorOf = (rows: readonly Standing[]): Standing | undefined => {
  const there = rows.filter(({ row }) => row.isConnected);
  return there.find(({ offset }) => offset >= 0) ?? there[0];
};

/** What the reader of each list saw when it was last looked at. */
const seen = new WeakMap<Element, { top: number; rows: readonly Standing[] }>();

export const notePlace = (box: Element): void =>
  void seen.set(box, { top: box.scrollTop, rows: rowsInSight(box) });

/** The list was scrolled. After a correction of ours it still stands where it was noted. */
export function followReader(box: Element): void {
  if (box.scrollTop !== seen.get(box)?.top) notePlace(box);
}

/** Scrolls so that these rows stand where they stood. */
export function restorePlace(box: Element, rows: readonly Standing[]): void {
  // Reading the position makes the browser finish a correction of its own first. Where that was enough nothing is
  // written, since writing would end a smooth scroll.
  void box.scrollTop;
  const anchor = anchorOf(rows);
  const moved = anchor ? offsetIn(box, anchor.row) - anchor.offset : 0;
  if (Math.abs(moved) >= 0.5) box.scrollTop += moved;
  // The same rows again: new ones above get their true heights only when the browser draws them.
  seen.set(box, { top: box.scrollTop, rows: anchor ? rows : rowsInSight(box) });
}

/** Undoes what a change of sizes did to the place. Where the position has changed too, somebody has seen to it. */
export function holdPlace(box: Element): void {
  const last = seen.get(box);
  if (last && box.scrollTop === last.top) restorePlace(box, last.rows);
  else notePlace(box);
}
