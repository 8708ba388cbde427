/** The pointer of somebody who isn't at this computer's mouse. */
interface CursorInput {
  id: string;
  name: string;
  color: string;
  x: number;
  y: number;
  action: string;
}

export interface Cursor extends CursorInput {
  /** When it last did something. */
  at: number;
  /** On which side of the point its tag has room. */
  side: 'left' | 'right';
  level: 'above' | 'below';
}

export interface CursorField {
  width: number;
  height: number;
}

/** A tag with its distance from the point. */
export const TAG = { width: 180, height: 48 };
/** Near an edge the tag stays where it was until there is room for both sides, so that it doesn't flutter. */
const SLACK = 24;

/** The pointer after a step; null when it points at nothing that can be seen. */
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
