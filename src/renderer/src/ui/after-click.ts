/**
 * Runs `act` after the current click, if there is one. A layout change before that, such as one caused by a field that
 * loses the focus, could move the clicked button away from the pointer.
 */
export function afterClick(act: () => void): void {
  if (document.documentElement.matches(':active')) {
    window.addEventListener('pointerup', () => setTimeout(act), { once: true, capture: true });
  } else act();
}
