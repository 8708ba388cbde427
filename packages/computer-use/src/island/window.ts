import type { IslandRect, IslandState } from '@shared/ipc/kinds/island';
import type { Point, Rectangle } from 'electron';
import { contains, FloatingWindow } from '../floating/floating-window';
import { surroundings } from '../setup';
import type { IslandPlace } from './place';

/** How near an agent may act before the island leaves. */
const MARGIN = 16;
const DODGE_HOLD_MS = 2500;
/** By then the system lets clicks through. */
const LEFT_MS = 60;
const REOPEN_MS = 5000;
/** Looking for a menu, not on the way to the island. */
const FOLD_MS = 180;
const FOLD_NEAR = 220;

let floating: FloatingWindow | null = null;
let ready = false;
let bounds: Rectangle | null = null;
let hits: IslandRect[] = [];
let over = false;
let dodging: NodeJS.Timeout | undefined;
let folded = false;
let menuSince: number | null = null;
/** Draws again, as when the page has come up. */
let redraw = () => {};

export const isIslandHovered = (): boolean => over;
export const islandPage = () => (ready && floating?.isAlive ? floating.window.webContents : null);

export function registerIslandWindow(draw: () => void): void {
  redraw = draw;
  const { host } = surroundings();
  host.listen('island:ready', () => floating?.reportReady());
  host.listen('island:hits', (areas) => {
    hits = areas;
    takeClicks();
  });
}

/** Loads the page, without showing anything. */
export function openIslandWindow(place: IslandPlace): void {
  if (floating) return;
  const opened = new FloatingWindow({
    kind: 'island',
    title: 'Zavi Bolm Island',
    bounds: place.bounds,
    looked,
    hovered(isOver) {
      over = isOver;
      surroundings().host.sendTo('island', 'island:hover', isOver);
    },
    closed() {
      floating = null;
      ready = false;
      hits = [];
      over = false;
      folded = false;
      // Push-to-talk records there. A page that can't live must not keep the computer busy.
      setTimeout(() => redraw(), REOPEN_MS).unref();
    },
  });
  floating = opened;
  bounds = place.bounds;
  void opened.ready.then((loaded) => {
    if (floating !== opened) return;
    ready = loaded;
    if (loaded) redraw();
    else opened.close();
  });
}

/** Empty it stays where it is: hiding and showing again would flicker, and nobody sees or touches it. */
export function drawIsland(state: IslandState, place: IslandPlace): void {
  if (!floating || !ready) return;
  if (JSON.stringify(place.bounds) !== JSON.stringify(bounds)) {
    bounds = place.bounds;
    floating.place(bounds);
  }
  surroundings().host.sendTo('island', 'island:state', state);
  if (state.kind !== 'none' && !floating.isShown) floating.show();
  takeClicks();
}

/** Leaves when it is in an agent's way: its own clicks would else be refused, or lost in an empty part. */
export async function dodgeIsland(point: Point): Promise<void> {
  if (!floating?.isShown || !bounds || !contains(bounds, point)) return;
  const near = areas().some((area) => contains(grown(area, MARGIN), point));
  if (!dodging && !near && !over) return;
  clearTimeout(dodging);
  dodging = setTimeout(() => {
    dodging = undefined;
    surroundings().host.sendTo('island', 'island:dodge', false);
    takeClicks();
  }, DODGE_HOLD_MS);
  floating.takeClicksIn([]);
  surroundings().host.sendTo('island', 'island:dodge', true);
  await new Promise((left) => setTimeout(left, LEFT_MS));
}

function takeClicks(): void {
  floating?.takeClicksIn(dodging ? [] : areas(folded));
}

const areas = (withoutWings = false): Rectangle[] =>
  hits.filter(({ zone }) => !(withoutWings && zone)).map(onScreen);

const onScreen = ({ x, y, w, h }: IslandRect): Rectangle => ({
  x: (bounds?.x ?? 0) + x,
  y: (bounds?.y ?? 0) + y,
  width: w,
  height: h,
});

const grown = ({ x, y, width, height }: Rectangle, by: number): Rectangle => ({
  x: x - by,
  y: y - by,
  width: width + 2 * by,
  height: height + 2 * by,
});

/** Beside the notch the island lies over the menu bar: it makes room for whoever looks for something there. */
function looked(pointer: Point): void {
  const wings = hits.filter(({ zone }) => zone).map(onScreen);
  const inBar = wings.some(
    ({ x, y, width, height }) =>
      contains({ x: x - FOLD_NEAR, y, width: width + 2 * FOLD_NEAR, height }, pointer) &&
      pointer.y < y + height,
  );
  const atIsland = areas(folded).some((area) => contains(area, pointer));
  if (!inBar || atIsland) menuSince = null;
  else menuSince ??= Date.now();
  const fold = menuSince !== null && Date.now() - menuSince >= FOLD_MS;
  if (fold === folded) return;
  folded = fold;
  surroundings().host.sendTo('island', 'island:wing', fold);
  takeClicks();
}
