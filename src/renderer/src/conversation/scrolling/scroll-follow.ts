export interface ScrollMetrics {
  /** Scroll position, height of the content and height of the visible part, in px. */
  top: number;
  height: number;
  viewport: number;
}

/** How long a smooth jump to the end may take. */
export const SMOOTH_SCROLL_MS = 900;
export const GESTURE_MS = 400;
const TOLERANCE_PX = 2;

const distanceToEnd = ({ top, height, viewport }: ScrollMetrics): number =>
  Math.max(0, height - top - viewport);

/** Tells apart whether a list moved because the person scrolled it or because its content changed. */
export class ScrollFollow {
  lastTop = 0;
  lastHeight = 0;
  gestureUntil = 0;
  dragging = false;
  smoothUntil = 0;
  /** The person is about to press something that must not move away from them. */
  deciding = () => false;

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
    return this.dragging || this.now() < this.gestureUntil || this.deciding();
  }

  smoothing(): boolean {
    return this.now() < this.smoothUntil;
  }

  pinned(top: number, height = this.lastHeight): void {
    this.lastTop = top;
    this.lastHeight = height;
  }

  /** Nothing while a smooth jump is still on its way. `pin`: the list belongs at its end again. */
  onScroll(atEnd: boolean, metrics: ScrollMetrics): { distance: number; pin: boolean } | undefined {
    const active = this.userActive();
    const changed = this.lastHeight - metrics.height;
    // Content that shrinks takes the position with it.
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

  /** While the person is busy with the list it is left alone: look again after that. */
  onResize(atEnd: boolean, metrics: ScrollMetrics): boolean {
    if (!atEnd || this.userActive() || this.smoothing()) return false;
    this.pinned(metrics.top, metrics.height);
    return distanceToEnd(metrics) > TOLERANCE_PX;
  }
}
