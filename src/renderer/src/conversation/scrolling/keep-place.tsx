import { Component, type RefObject } from 'react';
import { holdPlace, restorePlace, rowsInSight, type Standing } from './reading-place';

interface KeepPlaceProps {
  list: RefObject<HTMLElement | null>;
  /** The first message that is drawn. Another one means that rows came or went above the reader. */
  firstId: string | undefined;
}

/**
 * Keeps the reader's place when rows come or go above. The browser's own scroll anchoring does nothing at the very
 * top, which is just where older messages are loaded. A class, since only classes can measure right before a change.
 */
export class KeepPlace extends Component<KeepPlaceProps> {
  private get box(): Element | null {
    return this.props.list.current?.closest('[data-scroll-box]') ?? null;
  }

  override getSnapshotBeforeUpdate(before: KeepPlaceProps): Standing[] | null {
    const { list, firstId } = this.props;
    if (before.firstId === firstId || !this.box) return null;
    // Rows that got their true heights since the last frame have moved the list already.
    holdPlace(this.box);
    return rowsInSight(this.box, list.current!);
  }

  override componentDidUpdate(_props: KeepPlaceProps, _state: unknown, rows: Standing[] | null): void {
    if (rows && this.box) restorePlace(this.box, rows);
  }

  override render() {
    return null;
  }
}
