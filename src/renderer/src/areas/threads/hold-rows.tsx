import { Component, type RefObject } from 'react';

interface HoldRowsProps {
  list: RefObject<HTMLElement | null>;
  /** Another one means that a thread has come to the top. */
  firstId: string | undefined;
}

interface Seen {
  row: Element;
  top: number;
}

/**
 * Keeps the threads in sight where they are while another comes to the top. React then moves all that stood before
 * that one, so the browser's own scroll anchoring loses them or follows it. A class, since only classes can measure
 * right before a change.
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
    // Whoever is at that thread goes along.
    if (first?.contains(document.activeElement)) return;
    const held = seen.find(({ row }) => row !== first && row.isConnected);
    if (held) this.props.list.current!.scrollTop += held.row.getBoundingClientRect().top - held.top;
  }

  override render() {
    return null;
  }
}
