import { type BrowserWindow, screen } from 'electron';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { provideDependencies } from '../testing/dependencies';
import { HostWindow } from '../testing/host-window';
import { FloatingWindow, isClickedThrough } from './floating-window';

let host: HostWindow;
const hovered = vi.fn();
const point = (x: number, y: number) => {
  vi.spyOn(screen, 'getCursorScreenPoint').mockReturnValue({ x, y });
  vi.advanceTimersByTime(60);
};
const open = () => {
  const bounds = { x: 0, y: 0, width: 300, height: 100 };
  host.setBounds(bounds);
  const floating = new FloatingWindow({
    kind: 'capsule',
    title: 'Zavi Bolm',
    bounds,
    hovered,
  });
  floating.takeClicksIn([{ x: 10, y: 10, width: 20, height: 20 }]);
  floating.show();
  return floating;
};

beforeEach(() => {
  vi.useFakeTimers();
  hovered.mockClear();
  host = new HostWindow();
  provideDependencies({ host: { openWindow: () => host as unknown as BrowserWindow } as never });
});
afterEach(() => {
  host.destroy();
  vi.useRealTimers();
});

test('clicks go through the window except in the given areas', () => {
  open();
  const taken = ([x, y]: [number, number]) => {
    point(x, y);
    return host.takesClicks;
  };
  expect(
    (
      [
        [5, 5],
        [10, 10],
        [29, 29],
        [30, 30],
      ] as [number, number][]
    ).map(taken),
  ).toEqual([false, true, true, false]);
  expect(hovered.mock.calls).toEqual([[true], [false]]);
});

test('the pointer is polled only while there is something to click, and seldom while it is far away', () => {
  const floating = open();
  const asked = () => {
    const ask = vi.spyOn(screen, 'getCursorScreenPoint').mockClear();
    vi.advanceTimersByTime(600);
    return ask.mock.calls.length;
  };
  point(300, 30);
  expect(asked()).toBe(10);
  point(1900, 900);
  expect(asked()).toBeLessThan(4);
  floating.takeClicksIn([]);
  expect(asked()).toBe(0);
  floating.takeClicksIn([{ x: 0, y: 0, width: 9, height: 9 }]);
  floating.hide();
  expect([asked(), vi.getTimerCount()]).toEqual([0, 1]);
});

test('a control takes clicks in time, however fast the pointer gets there', () => {
  open();
  for (const [away, ms] of [
    [300, 60],
    [800, 160],
    [1800, 360],
  ] as const) {
    for (let start = 0; start < 250; start += 25) {
      point(30 + away, 15);
      vi.advanceTimersByTime(1000 + start);
      const left = Date.now();
      vi.spyOn(screen, 'getCursorScreenPoint').mockImplementation(() => {
        const way = Math.min((Date.now() - left) / ms, 1);
        return { x: Math.round(29 + away * (1 - way)), y: 15 };
      });
      vi.advanceTimersByTime(ms + 60);
      expect([away, start, host.takesClicks]).toEqual([away, start, true]);
    }
  }
});

test.each([
  ['it hides', (floating: FloatingWindow) => floating.hide(), false],
  ['it closes', (floating: FloatingWindow) => floating.close(), false],
  ['its page crashes', () => void host.webContents.emit('render-process-gone'), false],
  ['the person lets go', (floating: FloatingWindow) => floating.letGo(), true],
])('a drag ends when %s, and no longer follows the pointer', (_how, end, released) => {
  const floating = open();
  const [moved, ended] = [vi.fn(), vi.fn()];
  floating.follow(moved, ended);
  point(500, 500);
  expect([host.takesClicks, moved.mock.lastCall]).toEqual([true, [{ x: 500, y: 500 }]]);
  end(floating);
  moved.mockClear();
  vi.advanceTimersByTime(200);
  const stillTaken = host.takesClicks && !host.destroyed;
  expect([ended.mock.calls, moved.mock.calls, stillTaken]).toEqual([[[released]], [], false]);
});

test("an agent's click goes through the window, but not through its controls or another window", () => {
  const floating = open();
  floating.place({ x: 0, y: 0, width: 300, height: 100 });
  const own = { pid: process.pid, name: null, bundle: null, layer: 25, x: 0, y: 0, width: 300, height: 100 };
  const passes = (x: number, change = {}) => isClickedThrough({ ...own, ...change }, { x, y: 15 });
  point(200, 50);
  expect([passes(50), passes(15), passes(50, { layer: 0 }), passes(50, { pid: 1 })]).toEqual([
    true,
    false,
    false,
    false,
  ]);
  expect(passes(50, { height: 600 })).toBe(false);
  // While the pointer rests on a control, the window takes every click.
  point(15, 15);
  expect(passes(50)).toBe(false);
  floating.takeClicksIn([]);
  expect(passes(15)).toBe(true);
  // Two floating windows may fill one display, and a snapshot tells them apart only on Windows.
  const first = host;
  host = new HostWindow();
  const other = open();
  point(200, 50);
  expect([passes(50), passes(15)]).toEqual([true, false]);
  other.close();
  host = first;
  floating.close();
  expect(passes(50)).toBe(false);
});
