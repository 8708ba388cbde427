/**
 * Acts once the mouse button is up and its click has arrived. What changes its size earlier, such as a field that
 * is left by the press, takes the button away from under the pointer.
 */
export function afterPress(act: () => void): void {
  if (document.documentElement.matches(':active')) {
    window.addEventListener('pointerup', () => setTimeout(act), { once: true, capture: true });
  } else act();
}
