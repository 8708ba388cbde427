import { type Rectangle, screen } from 'electron';
import { runHelper, typingMs } from './helpers';
import { type SnapshotWindow, snapshotOf } from './snapshot';
import type { ElementScan, SystemActions, WindowEntry } from './system-actions';

const helper = (args: (string | number)[], timeoutMs?: number, input?: string) =>
  runHelper('os-helper', args, timeoutMs, input);

/** Converts agents' screen points to the physical pixels that the native helper uses. */
function pixels(x: number, y: number): [number, number] {
  const point = screen.dipToScreenPoint({ x, y });
  return [Math.round(point.x), Math.round(point.y)];
}

const inPoints = <T extends Rectangle>(record: T): T => ({
  ...record,
  ...physToDipRect(record, (rectangle) => screen.screenToDipRect(null, rectangle)),
});

/** Converts physical pixels to screen points. An invalid rectangle becomes an empty one. */
function physToDipRect(
  { x, y, width, height }: Rectangle,
  convert: (rectangle: Rectangle) => Rectangle,
): Rectangle {
  const given = { x: Number(x), y: Number(y), width: Number(width), height: Number(height) };
  if (!Object.values(given).every(Number.isFinite)) return { x: 0, y: 0, width: 0, height: 0 };
  const points = convert(given);
  return {
    x: Math.round(points.x),
    y: Math.round(points.y),
    width: Math.round(points.width),
    height: Math.round(points.height),
  };
}

const list = <T>(value: unknown): T[] => (Array.isArray(value) ? value : []);

export const windowsActions: SystemActions = {
  async snapshot() {
    const { front, windows } = snapshotOf(await helper(['snapshot'], 8000));
    return { front, windows: windows.map(inPoints<SnapshotWindow>) };
  },
  move: (x, y) => helper(['move', ...pixels(x, y)]),
  click: (x, y, button) => helper(['click', ...pixels(x, y), button]),
  scroll: (x, y, deltaX, deltaY) => helper(['scroll', ...pixels(x, y), deltaX, deltaY]),
  type: (text) => helper(['type'], typingMs(text), text),
  press: (keys) => helper(['press', ...keys]),
  launch: (app) => helper(['launch', app]),
  activate: (app) => helper(['activate', app], 5000),
  focus: (pid) => helper(['focus', pid], 5000),
  async windows() {
    const answer = (await helper(['windows'], 8000)) as { windows?: unknown } | null;
    return list<Partial<WindowEntry>>(answer?.windows).map(({ id, app, title }) => ({
      id: Number(id) || 0,
      app: String(app || 'Unknown'),
      title: String(title ?? ''),
    }));
  },
  async frontWindow() {
    const answer = (await helper(['focused'], 5000)) as { app?: unknown; title?: unknown } | null;
    return { app: String(answer?.app ?? ''), title: answer?.title ? String(answer.title) : null };
  },
  async scan() {
    const answer = (await helper(['scan', '--ocr'], 25_000)) as ElementScan | null;
    return { ...answer, elements: list<ElementScan['elements'][number]>(answer?.elements).map(inPoints) };
  },
};
