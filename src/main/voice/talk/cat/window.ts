import { isDeepStrictEqual } from 'node:util';
import type { CatRect } from '@shared/ipc/kinds/cat';
import { contains, FloatingWindow } from 'computer-use/floating/floating-window';
import { OS_SUPPORTED } from 'computer-use/platform';
import { type Point, type Rectangle, screen } from 'electron';
import { sendTo } from '../../../ipc/windows';
import { talkAgents } from '../recipients';
import { talk } from '../state';
import { Picker } from './picker';
import { CAT, catBounds, catHeight, droppedAt } from './place';
import { catState } from './state';

const DODGE_MS = 2500;
/** Time until the system passes clicks to what is behind the hidden window. */
const LEFT_MS = 60;
const REOPEN_MS = 5000;

let floating: FloatingWindow | null = null;
let ready = false;
let hits: CatRect[] = [];
let hovered = false;
let dodging: NodeJS.Timeout | undefined;

/** The list of agents beside the cat. */
export const picker = new Picker(() => drawCat());

export const isCatReady = (): boolean => ready;
export const isCatHovered = (): boolean => hovered;
export const catReportsReady = (): void => floating?.reportReady();
export const catWindow = () => (floating?.isAlive ? floating.window : null);

const workArea = (): Rectangle => screen.getPrimaryDisplay().workArea;

/** Updates the cat after a change of the settings or of what push-to-talk shows. */
export function drawCat(): void {
  const wanted = OS_SUPPORTED && talk.settings.place === 'edge';
  if (!wanted || dodging) {
    if (!wanted) hideWindow();
    return;
  }
  const shown = floating ?? open();
  place(shown);
  if (!ready) return;
  sendTo('cat', 'cat:state', catState({ picking: picker.isOpen, hovered }));
  takeClicks();
  if (shown.isShown) return;
  shown.window.webContents.setBackgroundThrottling(false);
  shown.show();
}

/** Moves the window only if necessary, because the cat is updated with every recognised word. */
function place(shown: FloatingWindow): void {
  const bounds = boundsNow();
  if (!shown.isDragged && !isDeepStrictEqual(bounds, shown.window.getBounds())) shown.place(bounds);
}

const boundsNow = () =>
  catBounds(workArea(), talk.settings, catHeight(picker.isOpen ? talkAgents(talk.agents).length : null));

function open(): FloatingWindow {
  const opened = new FloatingWindow({
    kind: 'cat',
    title: 'Zavi',
    bounds: boundsNow(),
    level: 'floating',
    hovered(over) {
      hovered = over;
      picker.hovered(over);
      drawCat();
    },
    closed() {
      floating = null;
      ready = false;
      hits = [];
      hovered = false;
      // Reopens the window, because its page also records speech. The pause limits the load if the page keeps crashing.
      setTimeout(drawCat, REOPEN_MS).unref();
    },
  });
  floating = opened;
  void opened.ready.then((loaded) => {
    if (floating !== opened) return;
    ready = loaded;
    if (loaded) drawCat();
    else opened.close();
  });
  return opened;
}

/** Hides the window but keeps its page, which can then record immediately. Throttling stops the page's rendering. */
function hideWindow(): void {
  if (!floating?.isShown) return;
  floating.window.webContents.setBackgroundThrottling(true);
  floating.hide();
}

export function catReportsHits(areas: CatRect[]): void {
  hits = areas;
  takeClicks();
}

function takeClicks(): void {
  floating?.takeClicksIn(onScreen());
}

function onScreen(): Rectangle[] {
  if (!floating?.isAlive) return [];
  const { x, y } = floating.window.getBounds();
  return hits.map(({ w, h, ...area }) => ({ x: x + area.x, y: y + area.y, width: w, height: h }));
}

/** Lets the person drag the window along its edge. Where they drop it decides on which edge it stays. */
export function dragCat(dropped: (place: { edge: 'left' | 'right'; y: number }) => void): void {
  if (!floating?.isShown) return;
  picker.close();
  const dragged = floating;
  const { x, y } = dragged.window.getBounds();
  const offset = screen.getCursorScreenPoint().y - y;
  let top = y;
  const follow = (pointer: Point) => {
    const area = workArea();
    top = Math.max(area.y, Math.min(area.y + area.height - CAT.height, pointer.y - offset));
    dragged.place({ x, y: top, ...CAT });
  };
  dragged.follow(follow, (released) => {
    if (released) dropped(droppedAt(workArea(), top, screen.getCursorScreenPoint().x));
    else drawCat();
  });
}

export const dropCat = (): void => floating?.letGo();

/** Hides the cat if an agent is about to click there, because the click would otherwise be refused. */
export async function catDodge(x: number, y: number): Promise<void> {
  const isInWay = (floating?.isShown || dodging) && onScreen().some((area) => contains(area, { x, y }));
  if (!isInWay) return;
  clearTimeout(dodging);
  dodging = setTimeout(() => {
    dodging = undefined;
    drawCat();
  }, DODGE_MS);
  floating?.hide();
  await new Promise((left) => setTimeout(left, LEFT_MS));
}
