import { Component, type RefObject } from 'react';

interface HoldRowsProps {
  /** Scrolls, or contains the boxes that do. Its rows have their id in `data-id`. */
  list: RefObject<HTMLElement | null>;
  /** The id of the first row of each section. They change when another row moves to the start. */
  firstIds: readonly (string | undefined)[];
}

interface Seen {
  box: Element;
  /** All rows, in order. */
  rows: { id: string | undefined; top: number }[];
}

const rowsOf = (box: Element) => [...box.querySelectorAll<HTMLElement>('[data-id]')];
const topOf = (element: Element) => element.getBoundingClientRect().top;

/**
 * Keeps the visible rows in place when others move to the start of their section. React then moves the rows that were
 * above them, which breaks the browser's own scroll anchoring. Only class components can measure right before an update.
 */
export class HoldRows extends Component<HoldRowsProps> {
  override getSnapshotBeforeUpdate({ firstIds }: HoldRowsProps): Seen[] | null {
    const list = this.props.list.current;
    if (!list || String(firstIds) === String(this.props.firstIds)) return null;
    return [list, ...list.querySelectorAll('.bw-scroll')]
      .filter((box) => box.scrollTop > 0)
      .map((box) => ({ box, rows: rowsOf(box).map((row) => ({ id: row.dataset.id, top: topOf(row) })) }));
  }

  override componentDidUpdate(before: HoldRowsProps, _state: unknown, seen: Seen[] | null): void {
    const first = this.props.firstIds.filter((id) => !before.firstIds.includes(id));
    for (const { box, rows } of seen ?? []) {
      const now = rowsOf(box);
      const places = new Map(now.map((row, at) => [row.dataset.id, at]));
      let last = -1;
      // A row that is now above one that it followed has moved as well.
      const stayed = rows.filter(({ id }) => {
        const at = first.includes(id) ? -1 : (places.get(id) ?? -1);
        if (at <= last) return false;
        last = at;
        return true;
      });
      // If the focus is in a row that has moved, let the view move with it.
      const focused = document.activeElement?.closest<HTMLElement>('[data-id]')?.dataset.id;
      if (places.has(focused) && !stayed.some(({ id }) => id === focused)) continue;
      const held = stayed.find(({ top }) => top >= topOf(box));
      if (held) box.scrollTop += topOf(now[places.get(held.id)!]!) - held.top;
    }
  }

  override render() {
    return null;
  }
}
