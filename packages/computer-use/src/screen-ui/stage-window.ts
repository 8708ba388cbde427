import { setTimeout as pause } from 'node:timers/promises';
import type { StageLayout, StageRect } from '@shared/ipc/kinds/stage';
import { type Point, type Rectangle, screen } from 'electron';
import { contains, FloatingWindow } from '../floating/floating-window';
import { overlaySetHinting } from '../overlay';
import { dependencies } from '../setup';
import { followControls, tellAround } from './around';

/** How long the page hides whatever was in an agent's way. */
const ASIDE_MS = 2500;
/** How long the system takes to let clicks through the window. */
const PASSES_MS = 60;

let floating: FloatingWindow | null = null;
let hits: StageRect[] = [];
/** Where agents have just acted. The page may still report controls there, which must not take clicks. */
const kept = new Set<Point>();

const nothing = () => {};

/** Opens the stage if it isn't open. Returns whether its page can take commands. `closed` is called when it closes. */
export async function openStage(closed: () => void): Promise<boolean> {
  floating ??= openWindow(closed);
  const opened = floating;
  const loaded = await opened.ready;
  // Close a window whose page didn't load. The next command opens a new one.
  if (!loaded) opened.close();
  return loaded && opened.isAlive;
}

function openWindow(closed: () => void): FloatingWindow {
  return new FloatingWindow({
    kind: 'stage',
    title: 'Zavi Bolm Hints',
    bounds: screen.getPrimaryDisplay().bounds,
    closed() {
      floating = null;
      hits = [];
      overlaySetHinting([]);
      closed();
    },
  });
}

export function registerStageWindow(): void {
  const { host } = dependencies();
  host.listen('onscreen:ready', () => floating?.reportReady());
  host.listen('onscreen:layout', takeLayout);
  host.listen('onscreen:drag', (on) => (on ? floating?.follow(nothing, nothing) : floating?.letGo()));
  followControls();
  screen.on('display-added', fit);
  screen.on('display-removed', fit);
  screen.on('display-metrics-changed', fit);
}

/** Fits the stage to its display. The page then arranges everything again and reports the new layout. */
function fit(): void {
  if (!floating) return;
  floating.place(screen.getPrimaryDisplay().bounds);
  tellAround();
  takeClicks();
}

function takeLayout(layout: StageLayout): void {
  hits = layout.hits;
  if (layout.count > 0) floating?.show();
  else floating?.hide();
  takeClicks();
  overlaySetHinting(layout.agents);
}

function takeClicks(): void {
  floating?.takeClicksIn(areas());
}

function areas(): Rectangle[] {
  if (!floating?.isAlive) return [];
  const { x: left, y: top } = floating.window.getBounds();
  return hits
    .map(({ x, y, w, h }) => ({ x: left + x, y: top + y, width: w, height: h }))
    .filter((area) => ![...kept].some((point) => contains(area, point)));
}

/**
 * Moves the stage's controls away from where an agent is about to act; resolves once clicks go through there. Unless the
 * agent only moves the pointer, a control under the pointer moves away too: because of it, the stage would take clicks
 * anywhere on the display.
 */
export async function screenUiDodge(x: number, y: number, acts = true): Promise<void> {
  if (!floating?.isShown) return;
  const controls = areas();
  const points = [{ x, y }, ...(acts ? [screen.getCursorScreenPoint()] : [])].filter((point) =>
    controls.some((area) => contains(area, point)),
  );
  if (points.length === 0) return;
  for (const point of points) keepFree(point);
  takeClicks();
  const { x: left, y: top } = floating.window.getBounds();
  for (const point of points)
    dependencies().host.sendTo('stage', 'onscreen:dodge', { x: point.x - left, y: point.y - top });
  await pause(PASSES_MS);
}

function keepFree(point: Point): void {
  kept.add(point);
  setTimeout(() => {
    kept.delete(point);
    takeClicks();
  }, ASIDE_MS);
}
