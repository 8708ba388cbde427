/** The rules of six boxes that together hold one code. */

export const CODE_LENGTH = 6;

export interface DigitsChange {
  digits: string[];
  /** The box that gets the focus next; none: it stays where it is. */
  focus?: number;
}

export const emptyDigits = (): string[] => Array(CODE_LENGTH).fill('');
const onlyDigits = (text: string) => text.replace(/\D/g, '');

/** A box's new text: a typed digit, or a whole code that the system filled in. */
export function changeBox(digits: string[], box: number, text: string): DigitsChange {
  const held = digits[box];
  let typed = onlyDigits(text);
  if (!typed) return { digits: digits.with(box, '') };
  // The caret stood behind the old digit: the new one takes its place.
  if (held && typed.length > 1 && typed.startsWith(held)) typed = typed.slice(1);
  return {
    digits: digits.map((digit, i) => (i < box ? digit : (typed[i - box] ?? digit))),
    focus: box + typed.length,
  };
}

/** null: nothing to paste. A pasted code fills the boxes from the first, wherever it is pasted. */
export function pasteCode(text: string): DigitsChange | null {
  const pasted = onlyDigits(text).slice(0, CODE_LENGTH);
  if (!pasted) return null;
  return { digits: emptyDigits().map((_, i) => pasted[i] ?? ''), focus: pasted.length };
}

/** Backspace in a box that is empty already; null: the box takes the key itself. */
export function eraseBefore(digits: string[], box: number): DigitsChange | null {
  if (digits[box] || box === 0) return null;
  return { digits: digits.with(box - 1, ''), focus: box - 1 };
}
