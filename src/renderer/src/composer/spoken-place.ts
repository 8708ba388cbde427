import { ENDS_WORD, insertAtSelection, type TextSelection } from '@/voice/dictation-text';
import { changeBetween } from './text-change';

/** A text, and where in it spoken words stand or will stand. */
export interface SpokenPlace {
  text: string;
  at: TextSelection;
}

const LETTERS = /^[\p{L}\p{N}_-]+/u;

/**
 * The same place once the person has changed the text, with the caret where they did. While the words are still as they
 * were said, better ones may take their stead; else only more of them can follow, after the last one that is there.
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
  // Never within a word that the person is typing.
  const behind = isInWord(last) ? last + (LETTERS.exec(next.slice(last))?.[0].length ?? 0) : last;
  return place(behind, behind, false);
}

/** The place with these words in it. Who types beside them sets the blank before and the full stop behind them by hand. */
export function withSpoken({ text, at }: SpokenPlace, words: string, byHand: boolean): SpokenPlace {
  const isClosed = byHand && /[.,;:!?]/.test(text.charAt(at.end));
  const said = (isClosed ? words.replace(/[.,;:!?]+$/, '') : words).trim();
  // Better words get no new blank before them: cut off there, the text has nothing to set it behind.
  const from = byHand && at.start < at.end ? at.start : 0;
  const place = { start: at.start - from, end: at.end - from };
  const next = insertAtSelection(text.slice(from), place, said);
  const end = from + next.caret;
  return { text: text.slice(0, from) + next.text, at: { start: end - said.length, end } };
}
