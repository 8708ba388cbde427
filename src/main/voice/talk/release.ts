/** A shorter press of the talk key counts as an accident. */
const MIN_HOLD_MS = 400;
const MOST_TEXT = 4000;

interface Release {
  heldMs: number;
  text: string;
  cancelled: boolean;
}

/** Decides whether to send the words after the key was released. */
export function onRelease({
  heldMs,
  text,
  cancelled,
}: Release): { send: true; text: string } | { send: false; reason: 'cancelled' | 'short' | 'empty' } {
  if (cancelled) return { send: false, reason: 'cancelled' };
  if (heldMs < MIN_HOLD_MS) return { send: false, reason: 'short' };
  const words = text.replace(/\s+/g, ' ').trim();
  return words ? { send: true, text: words.slice(0, MOST_TEXT) } : { send: false, reason: 'empty' };
}
