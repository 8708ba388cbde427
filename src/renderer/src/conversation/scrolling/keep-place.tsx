import { Component, type RefObject } from 'react';

interface KeepPlaceProps {
  list: RefObject<HTMLElement | null>;
  /** The first rendered message. It changes when rows are added or removed above the reader. */
  firstId: string | undefined;
  /** Puts the list's anchor back. */
  hold: (list?: Element) => void;
}

/**
 * Keeps the reader's place when rows are added or removed above it, in the same update: the next scroll event would
 * otherwise take the wrong place for the reader's. A class, since only classes are called right before an update.
 */
export class KeepPlace extends Component<KeepPlaceProps> {
  override getSnapshotBeforeUpdate(before: KeepPlaceProps): null {
    // Rows that received their real heights since the last frame have already moved the list.
    if (before.firstId !== this.props.firstId) this.props.hold();
    return null;
  }

  override componentDidUpdate(before: KeepPlaceProps): void {
    const { list, firstId, hold } = this.props;
    if (before.firstId !== firstId && list.current) hold(list.current);
  }

  override render() {
    return null;
  }
}
