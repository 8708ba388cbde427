import type { IslandRect, IslandState } from '@shared/ipc/kinds/island';
import type { Point, Rectangle } from 'electron';
import { contains, FloatingWindow } from '../floating/floating-window';
import { dependencies } from '../setup';
import type { IslandPlace } from './place';

/** The island moves away if an agent acts nearer than this, in screen points. */
const MARGIN = 16;
const DODGE_HOLD_MS = 2500;
/** How long a further action keeps the island aside. Short, so that the person can reach Stop in between. */
const FURTHER_HOLD_MS = 600;
/** How long the system takes to let clicks through the window. */
const LEFT_MS = 60;
const REOPEN_MS = 5000;
/** If the pointer stays in the menu bar for this long, the island makes room: the person probably wants a menu. */
const FOLD_MS = 180;
const FOLD_NEAR = 220;

let floating: FloatingWindow | null = null;
let ready = false;
let bounds: Rectangle | null = null;
let hits: IslandRect[] = [];
let over = false;
let dodging: NodeJS.Timeout | undefined;
let asideUntil = 0;
let folded = false;
let menuSince: number | null = null;
/** Renders the island again, as when its page has loaded. */
let redraw = () => {};

export const isIslandHovered = (): boolean => over;
export const islandPage = () => (ready && floating?.isAlive ? floating.window.webContents : null);

export function registerIslandWindow(draw: () => void): void {
  redraw = draw;
  const { host } = dependencies();
  host.listen('island:ready', () => floating?.reportReady());
  host.listen('island:hits', (areas) => {
    hits = areas;
    takeClicks();
  });
}

/** Opens the window and loads its page, without showing anything. */
export function openIslandWindow(place: IslandPlace): void {
  if (floating) return;
  const opened = new FloatingWindow({
    kind: 'island',
    title: 'Zavi Bolm Island',
    bounds: place.bounds,
    looked,
    hovered(isOver) {
      over = isOver;
      dependencies().host.sendTo('island', 'island:hover', isOver);
    },
    closed() {
      floating = null;
      ready = false;
      hits = [];
      over = false;
      folded = false;
      // Reopen it, since push-to-talk records there, but with a delay: the page may crash every time.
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

/** Renders the island. If there is nothing to show, the window stays open but empty: hiding it would cause flicker. */
export function drawIsland(state: IslandState, place: IslandPlace): void {
  if (!floating || !ready) return;
  if (JSON.stringify(place.bounds) !== JSON.stringify(bounds)) {
    bounds = place.bounds;
    floating.place(bounds);
  }
  dependencies().host.sendTo('island', 'island:state', state);
  if (state.kind !== 'none' && !floating.isShown) floating.show();
  takeClicks();
}

/** Moves the island out of an agent's way. Otherwise, the agent's click would be refused, or land in an empty part. */
export async function dodgeIsland(point: Point): Promise<void> {
  if (!floating?.isShown || !bounds || !contains(bounds, point)) return;
  const near = areas().some((area) => contains(grown(area, MARGIN), point));
  if (!dodging && !near && !over) return;
  const now = Date.now();
  asideUntil = dodging ? Math.max(asideUntil, now + FURTHER_HOLD_MS) : now + DODGE_HOLD_MS;
  clearTimeout(dodging);
  dodging = setTimeout(() => {
    dodging = undefined;
    dependencies().host.sendTo('island', 'island:dodge', false);
    takeClicks();
  }, asideUntil - now);
  floating.takeClicksIn([]);
  dependencies().host.sendTo('island', 'island:dodge', true);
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

/** Folds the island's part over the menu bar away while the person seems to look for a menu there. */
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
  dependencies().host.sendTo('island', 'island:wing', fold);
  takeClicks();
}
