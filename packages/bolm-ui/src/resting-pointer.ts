/** A hand that presses shakes by so much. */
const SHAKE_PX = 4;

type Place = { x: number; y: number };

let pressed: Place | null = null;

/** The person has pressed and not moved the pointer since: whatever lies under it now came there by itself. */
export const isPointerResting = (): boolean => pressed !== null;

/**
 * Marks the page with `data-slid` while something lies under the pointer that has slid there after a press. The build
 * lets `:hover` match nothing then (`quietHover`), and tooltips wait.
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
  // The browser tells of it without a move when the page changes under the pointer.
  on('pointerover', ({ clientX, clientY }) => {
    if (pressed && clientX === last.x && clientY === last.y) page.dataset.slid = '';
  });
}
