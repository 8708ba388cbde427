import type { Rectangle } from 'electron';

/** Wide enough for the open tab, and for the list beside the resting one. */
export const CAT = { width: 340, height: 132 };
/** As the list is drawn. */
const PICK = { row: 40, chrome: 44, pad: 24, maxHeight: 440 };

/** With the list open there is a row for each agent and one for the automatic choice. */
export const catHeight = (agents: number | null): number =>
  agents === null
    ? CAT.height
    : Math.max(CAT.height, Math.min(PICK.maxHeight, PICK.chrome + PICK.row * (agents + 1) + PICK.pad));

/** `y` is where its centre lies, as a part of the work area's height. */
export function catBounds(
  workArea: Rectangle,
  { edge, y }: { edge: 'left' | 'right'; y: number },
  height: number,
): Rectangle {
  const top = workArea.y + y * workArea.height - height / 2;
  return {
    x: Math.round(edge === 'left' ? workArea.x : workArea.x + workArea.width - CAT.width),
    y: Math.round(Math.max(workArea.y, Math.min(workArea.y + workArea.height - height, top))),
    width: CAT.width,
    height,
  };
}

/** Where the person let go of it. */
export const droppedAt = (workArea: Rectangle, top: number, pointerX: number) => ({
  edge: pointerX < workArea.x + workArea.width / 2 ? ('left' as const) : ('right' as const),
  y: (top + CAT.height / 2 - workArea.y) / workArea.height,
});
