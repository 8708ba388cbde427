import type { Rectangle } from 'electron';

/** Size of the cat's window: wide enough for the unfolded cat, or for the list of agents beside the folded one. */
export const CAT = { width: 340, height: 132 };
/** Sizes in the list of agents, which must match the styles of the page. */
const PICK = { row: 40, chrome: 44, pad: 24, maxHeight: 440 };

/** Returns the window's height. An open list has a row for each agent and one for the automatic choice. */
export const catHeight = (agents: number | null): number =>
  agents === null
    ? CAT.height
    : Math.max(CAT.height, Math.min(PICK.maxHeight, PICK.chrome + PICK.row * (agents + 1) + PICK.pad));

/** Returns the window's bounds. `y` is the position of its centre as a fraction of the work area's height. */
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

/** Returns the edge and the height at which the person dropped the cat. */
export const droppedAt = (workArea: Rectangle, top: number, pointerX: number) => ({
  edge: pointerX < workArea.x + workArea.width / 2 ? ('left' as const) : ('right' as const),
  y: (top + CAT.height / 2 - workArea.y) / workArea.height,
});
