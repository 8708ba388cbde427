import { Component, type RefObject } from 'react';

interface HoldRowsProps {
  /** Scrolls, or contains the boxes that do. Its rows have their id in `data-id`. */
  list: RefObject<HTMLElement | null>;
  /** The id of the first row of each section. They change when another row moves to the start. */
  firstIds: readonly (string | undefined)[];
}

interface Seen {
  box: Element;
  rows: { id: string | undefined; top: number }[];
}

const rowsOf = (box: Element) => [...box.querySelectorAll<HTMLElement>('[data-id]')];
const topOf = (element: Element) => element.getBoundingClientRect().top;

/**
 * Keeps the visible rows in place when another one moves to the start of its section. React then moves the rows that
 * were above it, which breaks the browser's own scroll anchoring. Only class components can measure right before an
 * update.
 */
export class HoldRows extends Component<HoldRowsProps> {
  override getSnapshotBeforeUpdate({ firstIds }: HoldRowsProps): Seen[] | null {
    const list = this.props.list.current;
    if (!list || String(firstIds) === String(this.props.firstIds)) return null;
    return [list, ...list.querySelectorAll('.bw-scroll')]
      .filter((box) => box.scrollTop > 0)
      .map((box) => ({
        box,
        rows: rowsOf(box)
          .map((row) => ({ id: row.dataset.id, top: topOf(row) }))
          .filter(({ top }) => top >= topOf(box)),
      }));
  }

  override componentDidUpdate(before: HoldRowsProps, _state: unknown, seen: Seen[] | null): void {
    const moved = this.props.firstIds.filter((id) => !before.firstIds.includes(id));
    for (const { box, rows } of seen ?? []) {
      const now = new Map(rowsOf(box).map((row) => [row.dataset.id, row]));
      // If the focus is in the row that has moved, let the view move with it.
      if (moved.some((id) => now.get(id)?.contains(document.activeElement))) continue;
      const held = rows.find(({ id }) => !moved.includes(id) && now.has(id));
      if (held) box.scrollTop += topOf(now.get(held.id)!) - held.top;
    }
  }

  override render() {
    return null;
  }
}
