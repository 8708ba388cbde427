/** The scroll position, the content's height and the visible part's height, in px. */
export interface ScrollMetrics {
  top: number;
  height: number;
  viewport: number;
}

/** How long a smooth jump to the end may take. */
export const SMOOTH_SCROLL_MS = 900;
export const GESTURE_MS = 400;
export const TOLERANCE_PX = 2;

export const distanceToEnd = ({ top, height, viewport }: ScrollMetrics): number =>
  Math.max(0, height - top - viewport);

/** Determines whether a list moved because the person scrolled it or because its content changed. */
export class ScrollFollow {
  lastTop = 0;
  lastHeight = 0;
  gestureUntil = 0;
  dragging = false;
  smoothUntil = 0;

  constructor(readonly now: () => number = Date.now) {}

  gesture(duration = GESTURE_MS): void {
    this.gestureUntil = Math.max(this.gestureUntil, this.now() + duration);
    this.smoothUntil = 0;
  }

  drag(on: boolean): void {
    this.dragging = on;
    this.gesture();
  }

  smooth(duration: number): void {
    this.smoothUntil = duration > 0 ? this.now() + duration : 0;
  }

  userActive(): boolean {
    return this.dragging || this.now() < this.gestureUntil;
  }

  smoothing(): boolean {
    return this.now() < this.smoothUntil;
  }

  pinned(top: number, height = this.lastHeight): void {
    this.lastTop = top;
    this.lastHeight = height;
  }

  /**
   * Returns the distance to the list's end, or 0 if the person hasn't left the end. `pin` means that the list must be
   * moved back there. Undefined while a smooth jump is running.
   */
  onScroll(atEnd: boolean, metrics: ScrollMetrics): { distance: number; pin: boolean } | undefined {
    const active = this.userActive();
    const changed = this.lastHeight - metrics.height;
    // Shrinking content also lowers the scroll position, without any scrolling by the person.
    const up = this.lastTop - metrics.top - Math.max(0, changed);
    this.pinned(metrics.top, metrics.height);
    const distance = distanceToEnd(metrics);
    if (this.smoothing()) {
      if (distance > TOLERANCE_PX) return undefined;
      this.smoothUntil = 0;
    }
    const byPerson = up > TOLERANCE_PX && (active || changed === 0);
    if (atEnd && !byPerson) return { distance: 0, pin: !active && distance > TOLERANCE_PX };
    return { distance, pin: false };
  }

  /**
   * Returns whether the list must be moved to its end. While the person uses it or a smooth jump runs, it stays, and
   * the caller has to check again later.
   */
  onResize(atEnd: boolean, metrics: ScrollMetrics): boolean {
    if (!atEnd || this.userActive() || this.smoothing()) return false;
    this.pinned(metrics.top, metrics.height);
    return distanceToEnd(metrics) > TOLERANCE_PX;
  }
}
