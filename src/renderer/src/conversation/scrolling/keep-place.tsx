import { Component, type RefObject } from 'react';
import { holdPlace, type RowPosition, restorePlace, rowsInSight } from './reading-place';

interface KeepPlaceProps {
  list: RefObject<HTMLElement | null>;
  /** The first rendered message. It changes when rows are added or removed above the reader. */
  firstId: string | undefined;
}

/**
 * Keeps the reader's place when rows are added or removed above it. The browser's own scroll anchoring does nothing at
 * the very top, exactly where older messages load. A class, since only classes can measure right before an update.
 */
export class KeepPlace extends Component<KeepPlaceProps> {
  private get box(): Element | null {
    return this.props.list.current?.closest('[data-scroll-box]') ?? null;
  }

  override getSnapshotBeforeUpdate(before: KeepPlaceProps): RowPosition[] | null {
    const { list, firstId } = this.props;
    if (before.firstId === firstId || !this.box) return null;
    // Rows that received their real heights since the last frame have already moved the list.
    holdPlace(this.box);
    return rowsInSight(this.box, list.current!);
  }

  override componentDidUpdate(_props: KeepPlaceProps, _state: unknown, rows: RowPosition[] | null): void {
    if (rows && this.box) restorePlace(this.box, rows);
  }

  override render() {
    return null;
  }
}
