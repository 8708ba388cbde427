import { Component, type RefObject } from 'react';

interface HoldRowsProps {
  list: RefObject<HTMLElement | null>;
  /** The id of the top thread. It changes when another thread moves to the top. */
  firstId: string | undefined;
}

interface Seen {
  row: Element;
  top: number;
}

/**
 * Keeps the visible threads in place when another one moves to the top. React then moves the rows that were above it,
 * which breaks the browser's own scroll anchoring. Only class components can measure right before an update.
 */
export class HoldRows extends Component<HoldRowsProps> {
  private get rows(): Element[] {
    return [...(this.props.list.current?.querySelectorAll('.thr-row') ?? [])];
  }

  override getSnapshotBeforeUpdate({ firstId }: HoldRowsProps): Seen[] | null {
    const list = this.props.list.current;
    if (firstId === this.props.firstId || !list?.scrollTop) return null;
    const edge = list.getBoundingClientRect().top;
    return this.rows
      .map((row) => ({ row, top: row.getBoundingClientRect().top }))
      .filter(({ top }) => top >= edge);
  }

  override componentDidUpdate(_props: HoldRowsProps, _state: unknown, seen: Seen[] | null): void {
    if (!seen) return;
    const [first] = this.rows;
    // If the focus is in the thread that has moved, let the view move with it.
    if (first?.contains(document.activeElement)) return;
    const held = seen.find(({ row }) => row !== first && row.isConnected);
    if (held) this.props.list.current!.scrollTop += held.row.getBoundingClientRect().top - held.top;
  }

  override render() {
    return null;
  }
}
