/** The area of the system's window buttons if the page renders the title bar. Its pixels ignore the page's zoom. */
export interface WindowFrame {
  /** The buttons are on the left on macOS and on the right on Windows. */
  buttons: { left?: number; right?: number; top: number; width: number; height: number };
}

/**
 * Blocks clicks that the system wouldn't pass to the page: those on its window buttons and in drag zones. Where zones
 * overlap, the last one in the document counts, whatever is on top. The function is sent to pages as source text, so it
 * can't use anything from outside itself.
 */
export function installDragZones(
  { buttons }: WindowFrame,
  zoom: () => number,
): (x: number, y: number) => boolean {
  const within = (x: number, y: number, box: { x: number; y: number; width: number; height: number }) =>
    x >= box.x && x < box.x + box.width && y >= box.y && y < box.y + box.height;

  const onButtons = (x: number, y: number): boolean => {
    const scale = zoom();
    const { left, right = 0, top, width, height } = buttons;
    return within(x * scale, y * scale, {
      x: left ?? innerWidth * scale - right - width,
      y: top,
      width,
      height,
    });
  };
  const isDragged = (x: number, y: number): boolean => {
    let dragged = false;
    for (const element of document.querySelectorAll('body, body *')) {
      const style = getComputedStyle(element);
      const zone = style.getPropertyValue('-webkit-app-region');
      // Inline elements, such as links, don't form a zone.
      if (zone === 'none' || style.visibility !== 'visible' || style.display === 'inline') continue;
      if (within(x, y, element.getBoundingClientRect())) dragged = zone === 'drag';
    }
    return dragged;
  };
  const isTaken = (x: number, y: number) => onButtons(x, y) || isDragged(x, y);

  let taken = false;
  const take = (event: Event) => {
    const { clientX, clientY, detail } = event as MouseEvent;
    if (event.type === 'pointerdown') taken = isTaken(clientX, clientY);
    // Clicks that come from the keyboard or from scripts don't involve the system.
    if (!taken || !event.isTrusted || (event.type === 'click' && detail === 0)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.type === 'pointerdown') {
      console.warn('The system took a press on', (event.target as Element).outerHTML.slice(0, 200));
    }
  };
  const presses = ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click', 'dblclick', 'auxclick'];
  for (const type of [...presses, 'contextmenu']) window.addEventListener(type, take, true);
  return isTaken;
}
