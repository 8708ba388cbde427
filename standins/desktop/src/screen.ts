/*
 * Simulates the computer's displays and mouse pointer, and answers geometric questions about them.
 * The display list and the pointer position live in one shared object. Lookups rank the displays
 * by distance to a point or by shared area with a rectangle, and replacing the list emits events
 * that describe the difference. Screen points and density-independent points are treated as the
 * same.
 */
import { EventEmitter } from 'node:events';
import type { Electron } from './face';

const area = (width: number, height: number, x = 0) => ({ x, y: 0, width, height });

/** Creates a display of 1920 by 1080 pixels, apart from the given changes. */
export function makeDisplay(change: Partial<Electron.Display> = {}): Electron.Display {
  // The work area and sizes are derived from these bounds: 1280 by 720 gives a work area 680 high.
  // A field given in `change` still wins, because it is spread last.
  const bounds = change.bounds ?? area(1920, 1080);
  return {
    id: 1,
    label: 'Screen',
    bounds,
    workArea: { ...bounds, height: bounds.height - 40 },
    size: { width: bounds.width, height: bounds.height },
    workAreaSize: { width: bounds.width, height: bounds.height - 40 },
    nativeOrigin: { x: bounds.x, y: bounds.y },
    scaleFactor: 1,
    rotation: 0,
    internal: true,
    detected: true,
    monochrome: false,
    colorDepth: 24,
    colorSpace: '',
    depthPerComponent: 8,
    displayFrequency: 60,
    accelerometerSupport: 'unknown',
    touchSupport: 'unknown',
    maximumCursorSize: { width: 128, height: 128 },
    ...change,
  };
}

/**
 * Shared area in square pixels. Each side is clamped to zero first, because two negative sides
 * would otherwise multiply to a positive area.
 */
const overlap = (a: Electron.Rectangle, b: Electron.Rectangle) =>
  Math.max(0, Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)) *
  Math.max(0, Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y));
/**
 * Zero inside the display. The last pixel is at `x + width - 1`, so for a display from 0 with
 * width 1920, a point at x 1920 is already one pixel away.
 */
const distance = ({ bounds }: Electron.Display, { x, y }: Electron.Point) =>
  Math.hypot(
    Math.max(bounds.x - x, 0, x - (bounds.x + bounds.width - 1)),
    Math.max(bounds.y - y, 0, y - (bounds.y + bounds.height - 1)),
  );

class Screen extends EventEmitter {
  #displays = [makeDisplay()];
  #cursor = { x: 960, y: 540 };

  getAllDisplays = () => [...this.#displays];
  getPrimaryDisplay = () => this.#displays[0] as Electron.Display;
  /**
   * `toSorted` works on a copy, so the first display stays the primary one. On a tie, the earlier
   * display wins.
   */
  getDisplayNearestPoint = (point: Electron.Point) =>
    this.#displays.toSorted((a, b) => distance(a, point) - distance(b, point))[0] as Electron.Display;
  getDisplayMatching = (rectangle: Electron.Rectangle) =>
    this.#displays.toSorted(
      (a, b) => overlap(b.bounds, rectangle) - overlap(a.bounds, rectangle),
    )[0] as Electron.Display;
  getCursorScreenPoint = () => ({ ...this.#cursor });
  dipToScreenPoint = (point: Electron.Point) => point;
  screenToDipPoint = (point: Electron.Point) => point;
  dipToScreenRect = (_window: unknown, rectangle: Electron.Rectangle) => rectangle;
  screenToDipRect = (_window: unknown, rectangle: Electron.Rectangle) => rectangle;

  /** Replaces all displays, and reports which of them were added, changed or removed. */
  replace(displays: Electron.Display[]): void {
    const before = this.#displays;
    // Stored before any event is emitted, so that listeners who ask for the displays already get
    // the new list.
    this.#displays = displays;
    const known = (list: Electron.Display[], id: number) => list.some((display) => display.id === id);
    // Displays are matched by `id` alone. A known one is reported as changed even if its values
    // are the same.
    for (const display of displays) {
      if (known(before, display.id))
        this.emit('display-metrics-changed', {}, display, ['bounds', 'workArea', 'scaleFactor']);
      else this.emit('display-added', {}, display);
    }
    for (const display of before) if (!known(displays, display.id)) this.emit('display-removed', {}, display);
  }
  moveCursor(point: Electron.Point): void {
    this.#cursor = point;
  }
}

export const screen = new Screen();
