/** An agent's pointer on the person's screen. */
interface CursorInput {
  id: string;
  name: string;
  color: string;
  x: number;
  y: number;
  action: string;
}

export interface Cursor extends CursorInput {
  /** Time of the agent's last action, in ms. */
  at: number;
  /** The side of the pointer on which its name tag has room. */
  side: 'left' | 'right';
  level: 'above' | 'below';
}

export interface CursorField {
  width: number;
  height: number;
}

/** The size of a name tag in pixels, including its distance from the pointer. */
export const TAG = { width: 180, height: 48 };
/** Extra room that a tag needs before it returns to the right or below, so that it doesn't flicker near an edge. */
const SLACK = 24;

/** Returns the pointer with the position of its name tag, or null if it is outside the area that `field` describes. */
export function cursorStep(
  input: CursorInput,
  field: CursorField,
  now: number,
  previous?: Cursor,
): Cursor | null {
  const { x, y } = input;
  const isInside = x >= 0 && y >= 0 && x <= field.width && y <= field.height;
  if (!isInside) return null;
  const right = field.width - x - TAG.width - (previous?.side === 'left' ? SLACK : 0);
  const below = field.height - y - TAG.height - (previous?.level === 'above' ? SLACK : 0);
  return { ...input, at: now, side: right >= 0 ? 'right' : 'left', level: below >= 0 ? 'below' : 'above' };
}
