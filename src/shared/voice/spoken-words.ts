import { markRemover, WORD } from '../without-marks';

const withoutMarks = markRemover(' ', ' ');

/** Marks without their other half, and lines to write on. */
const OPEN_MARKS = new RegExp(
  [
    // Between digits, as in 2**3, they reckon.
    String.raw`(?<!\d)(?:\*\*+|~~+)|(?:\*\*+|~~+)(?!\d)`,
    // A star within a word belongs to it.
    String.raw`(?<!${WORD})\*(?=\p{L})|(?<=\p{L})\*(?!${WORD})`,
    `(?<!${WORD})__+(?!${WORD})`,
  ].join('|'),
  'gu',
);

/** A message as it can be read aloud. */
export const spokenWords = (markdown: string): string =>
  withoutMarks(markdown.replace(/^[^\S\n]*•/gm, ''))
    .replace(OPEN_MARKS, '')
    .replace(/ +/g, ' ')
    .trim();

/** No longer than one wants to listen, and to the end of a sentence where one ends late enough. */
export function shorten(text: string, most: number): string {
  if (text.length <= most) return text;
  const start = text.slice(0, most);
  const end = Math.max(...['. ', '! ', '? '].map((mark) => start.lastIndexOf(mark)));
  return end > most / 2 ? start.slice(0, end + 1) : `${start.trimEnd()} …`;
}
