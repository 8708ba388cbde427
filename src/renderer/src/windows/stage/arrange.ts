import { ISLAND } from '@shared/capsule/shape';
import type { StageLayout, StageRect, StageSurroundings } from '@shared/ipc/kinds/stage';
import type { ScreenElement } from './elements';
import { onScreen, overlaps, type Place, placeFor, type Wish } from './place';
import { agentsOf, isAside, type StageItem, type StageState } from './stage';

/** The height in pixels of the capsule at a notch, with a line of progress. */
const HOME_H = 120;
/** The least distance in pixels between the arrow and a bubble's corners. */
const ARROW_INSET = 18;

interface Held {
  place: Place;
  wish: string;
  size: string;
  /** Whether the person has dragged the bubble to its place. */
  dragged: boolean;
}

/**
 * Places bubbles so that they cover neither each other nor the areas that the system and the capsule need. A bubble
 * stays in a good place when others come or go, so that nothing moves under the pointer.
 */
export class Arrangement {
  readonly #held = new Map<string, Held>();

  /** `stage` has one child per item, in the same order. */
  arrange(stage: HTMLElement, { items, around }: StageState): void {
    const wrappers = [...stage.children];
    const kept = areasToKeep(around);
    const taken = [...kept, ...wrappers.flatMap((wrapper) => areaOf(labelOf(wrapper)) ?? [])];
    for (const key of this.#held.keys()) if (!items.some((item) => item.key === key)) this.#held.delete(key);
    for (const [at, item] of items.entries()) {
      const bubble = bubbleOf(wrappers[at]);
      if (!bubble) continue;
      const held = this.#place(item, bubble, around, taken, kept);
      this.#held.set(item.key, held);
      put(bubble, held.place, wishOf(item.el).anchor);
      taken.push({ ...held.place, w: bubble.offsetWidth, h: bubble.offsetHeight });
    }
  }

  #place(
    { key, el }: StageItem,
    bubble: HTMLElement,
    { size: screen }: StageSurroundings,
    taken: StageRect[],
    kept: StageRect[],
  ): Held {
    const own = { width: bubble.offsetWidth, height: bubble.offsetHeight };
    const wanted = wishOf(el);
    const [wish, size] = [JSON.stringify(wanted), JSON.stringify(own)];
    const before = this.#held.get(key);
    const held = before?.wish === wish ? before : undefined;
    if (held) {
      const at = onScreen(held.place, own, screen);
      const isUnmoved = at.x === held.place.x && at.y === held.place.y;
      if (held.dragged) return isUnmoved ? held : { ...held, place: { ...at, side: null } };
      const isFree = !taken.some((area) => overlaps({ ...at, w: own.width, h: own.height }, area));
      if (isUnmoved && isFree && held.size === size) return held;
    }
    // A bubble that grows stays on the same side of its anchor.
    const side = held?.place.side ?? wanted.side;
    return { wish, size, dragged: false, place: placeFor(own, { ...wanted, side }, screen, taken, kept) };
  }

  /** Moves a bubble to where the person drags it. Its arrow disappears, since it would point at nothing. */
  drag(
    item: StageItem,
    bubble: HTMLElement,
    to: { x: number; y: number },
    { size }: StageSurroundings,
  ): void {
    const held = this.#held.get(item.key);
    if (!held) return;
    const own = { width: bubble.offsetWidth, height: bubble.offsetHeight };
    const place: Place = { ...onScreen(to, own, size), side: null };
    this.#held.set(item.key, { ...held, place, dragged: true });
    put(bubble, place);
  }
}

function wishOf(el: ScreenElement): Wish {
  if (el.kind === 'highlight') return {};
  const { anchor } = el;
  if (el.kind === 'callout') return { anchor, side: el.side };
  return el.kind === 'card' && !anchor ? { corner: el.corner } : { anchor };
}

/** Returns the areas to keep free. If the capsule isn't visible yet, its usual place is one of them. */
function areasToKeep({ capsule, reserved, size }: StageSurroundings): StageRect[] {
  const home = { x: (size.width - ISLAND.width) / 2, y: 0, w: ISLAND.width, h: HOME_H };
  return [capsule ?? home, ...reserved];
}

const bubbleOf = (wrapper: Element | undefined) => wrapper?.querySelector<HTMLElement>(':scope > .os-bubble');
const labelOf = (wrapper: Element) => wrapper.querySelector<HTMLElement>(':scope > .os-label');

function put(bubble: HTMLElement, { x, y, side }: Place, anchor?: StageRect): void {
  bubble.style.left = `${x}px`;
  bubble.style.top = `${y}px`;
  if (!side || !anchor) return void delete bubble.dataset.side;
  bubble.dataset.side = side;
  const [to, length] =
    side === 'top' || side === 'bottom'
      ? [anchor.x + anchor.w / 2 - x, bubble.offsetWidth]
      : [anchor.y + anchor.h / 2 - y, bubble.offsetHeight];
  const arrow = Math.max(ARROW_INSET, Math.min(to, length - ARROW_INSET));
  bubble.style.setProperty('--os-arrow', `${Math.round(arrow)}px`);
}

/** Returns an element's final area. Measuring it during its transition would return an intermediate one. */
function areaOf(element: HTMLElement | null | undefined): StageRect | null {
  if (!element) return null;
  const { style, offsetLeft, offsetTop, offsetWidth: w, offsetHeight: h } = element;
  const x = Number.parseFloat(style.left);
  const y = Number.parseFloat(style.top);
  return { x: Number.isNaN(x) ? offsetLeft : x, y: Number.isNaN(y) ? offsetTop : y, w, h };
}

/** Returns the smallest box around all visible parts of an element. */
export function boxOf(wrapper: Element | null | undefined): StageRect | null {
  const areas = [...(wrapper?.children ?? [])].flatMap((part) => areaOf(part as HTMLElement) ?? []);
  if (areas.length === 0) return null;
  const x = Math.min(...areas.map((area) => area.x));
  const y = Math.min(...areas.map((area) => area.y));
  const right = Math.max(...areas.map((area) => area.x + area.w));
  const bottom = Math.max(...areas.map((area) => area.y + area.h));
  return { x: Math.round(x), y: Math.round(y), w: Math.round(right - x), h: Math.round(bottom - y) };
}

/** Returns the areas that the person can click or drag. Everywhere else, clicks go through the stage. */
function hitsOf(wrapper: Element): StageRect[] {
  const bubble = bubbleOf(wrapper);
  const area = areaOf(bubble);
  if (!bubble || !area) return [];
  const now = bubble.getBoundingClientRect();
  return [...bubble.querySelectorAll('[data-screen-hit]')].map((control) => {
    const { left, top, width, height } = control.getBoundingClientRect();
    return { x: area.x + left - now.left, y: area.y + top - now.top, w: width, h: height };
  });
}

export const layoutOf = (stage: HTMLElement, state: StageState): StageLayout => ({
  hits: state.items.flatMap((item, at) => (isAside(state, item) ? [] : hitsOf(stage.children[at]!))),
  agents: agentsOf(state.items),
  count: state.items.length,
});

export const isAt = (area: StageRect | null, { x, y }: { x: number; y: number }): boolean =>
  area !== null && x >= area.x && y >= area.y && x < area.x + area.w && y < area.y + area.h;
