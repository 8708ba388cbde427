/** What the system keeps of a window without a title bar of its own, in pixels of the screen. */
export interface WindowFrame {
  /** The system's buttons: from the left on macOS, from the right on Windows. */
  buttons: { left?: number; right?: number; top: number; width: number; height: number };
}

/**
 * Takes from the page every press that the system would take: on its own buttons, and where the window is dragged.
 * There it looks at the zones alone, in the order of the document, and never at what lies above them. Runs in the
 * page, so it may use nothing from outside itself.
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
      // What flows with the text, as a link does, makes no zone.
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
    // A key or the page itself can press a button too.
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
