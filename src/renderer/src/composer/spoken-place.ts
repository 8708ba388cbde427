import { ENDS_WORD, insertAtSelection, type TextSelection } from '@/voice/dictation-text';
import { changeBetween } from './text-change';

/** A text, and the range in it where the spoken words are or will be. */
export interface SpokenPlace {
  text: string;
  at: TextSelection;
}

const LETTERS = /^[\p{L}\p{N}_-]+/u;

/**
 * Returns the range of the spoken words after the person has changed the text at the caret. While the words themselves
 * are unchanged, corrected ones may replace them. Otherwise, new ones can only be added after the last one.
 */
export function placeAfterEdit(
  { text, at }: SpokenPlace,
  next: string,
  caret: number,
): SpokenPlace & { isUntouched: boolean } {
  const { start, end, insert } = changeBetween(text, next, caret);
  const shift = next.length - text.length;
  const place = (from: number, to: number, isUntouched: boolean) => ({
    text: next,
    at: { start: from, end: to },
    isUntouched,
  });
  const isInWord = (index: number) => LETTERS.test(next.charAt(index - 1));
  if (start > at.end || (start === at.end && (ENDS_WORD.test(insert) || !isInWord(start))))
    return place(at.start, at.end, true);
  if (end <= at.start && start < at.end) return place(at.start + shift, at.end + shift, true);
  const last = start === at.end ? start : Math.max(start + insert.length, at.end + shift);
  // New words must not end up inside a word that the person is typing.
  const behind = isInWord(last) ? last + (LETTERS.exec(next.slice(last))?.[0].length ?? 0) : last;
  return place(behind, behind, false);
}

/**
 * Inserts the spoken words into the text. With `byHand`, the person has typed next to them: the space before the words
 * and the punctuation after them stay as typed.
 */
export function withSpoken({ text, at }: SpokenPlace, words: string, byHand: boolean): SpokenPlace {
  const isClosed = byHand && /[.,;:!?]/.test(text.charAt(at.end));
  const said = (isClosed ? words.replace(/[.,;:!?]+$/, '') : words).trim();
  // Corrected words need no new space before them. `insertAtSelection` adds none at the start of its text.
  const from = byHand && at.start < at.end ? at.start : 0;
  const place = { start: at.start - from, end: at.end - from };
  const next = insertAtSelection(text.slice(from), place, said);
  const end = from + next.caret;
  return { text: text.slice(0, from) + next.text, at: { start: end - said.length, end } };
}
