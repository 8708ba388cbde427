/** How typing, pasting and deleting change the six boxes of a one-time code. */

export const CODE_LENGTH = 6;

export interface DigitsChange {
  digits: string[];
  /** The box that gets the focus; undefined if it doesn't move. */
  focus?: number;
}

export const emptyDigits = (): string[] => Array(CODE_LENGTH).fill('');
const onlyDigits = (text: string) => text.replace(/\D/g, '');

/** Returns the boxes after a text was entered into one: a typed digit, or a whole code that the system filled in. */
export function changeBox(digits: string[], box: number, text: string): DigitsChange {
  const held = digits[box];
  let typed = onlyDigits(text);
  if (!typed) return { digits: digits.with(box, '') };
  // The new digit was typed after the old one and replaces it.
  if (held && typed.length > 1 && typed.startsWith(held)) typed = typed.slice(1);
  return {
    digits: digits.map((digit, i) => (i < box ? digit : (typed[i - box] ?? digit))),
    focus: box + typed.length,
  };
}

/** Returns the boxes after a paste; null if it has no digits. A pasted code always starts in the first box. */
export function pasteCode(text: string): DigitsChange | null {
  const pasted = onlyDigits(text).slice(0, CODE_LENGTH);
  if (!pasted) return null;
  return { digits: emptyDigits().map((_, i) => pasted[i] ?? ''), focus: pasted.length };
}

/** Returns the boxes after Backspace in an empty one; null if the input handles the key itself. */
export function eraseBefore(digits: string[], box: number): DigitsChange | null {
  if (digits[box] || box === 0) return null;
  return { digits: digits.with(box - 1, ''), focus: box - 1 };
}
