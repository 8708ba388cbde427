/** Shorter movements are ignored, because the pointer shakes when the person clicks. */
const SHAKE_PX = 4;

type Place = { x: number; y: number };

let pressed: Place | null = null;

/** Returns whether the pointer hasn't moved since a click. The element under it may have moved there by itself. */
export const isPointerResting = (): boolean => pressed !== null;

/**
 * Marks the page with `data-slid` while the pointer is over an element that moved under it after a click. `:hover`
 * then matches nothing, because the build changes these rules (`quietHover`).
 */
export function watchRestingPointer(page = document.documentElement): void {
  const on = (type: 'pointerdown' | 'pointermove' | 'pointerover', hear: (event: PointerEvent) => void) =>
    window.addEventListener(type, hear, { capture: true, passive: true });
  let last: Place = { x: -1, y: -1 };
  on('pointerdown', ({ clientX, clientY }) => {
    pressed = last = { x: clientX, y: clientY };
  });
  on('pointermove', ({ clientX, clientY }) => {
    last = { x: clientX, y: clientY };
    if (!pressed || Math.hypot(clientX - pressed.x, clientY - pressed.y) < SHAKE_PX) return;
    pressed = null;
    delete page.dataset.slid;
  });
  // The browser also sends this event when the page changes under a pointer that doesn't move.
  on('pointerover', ({ clientX, clientY }) => {
    if (pressed && clientX === last.x && clientY === last.y) page.dataset.slid = '';
  });
}
