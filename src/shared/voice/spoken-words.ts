import { markRemover } from '../without-marks';

const withoutMarks = markRemover(' ', ' ');

/** Marks that are still open, and lines to write on. Between digits they reckon; a star within a word belongs to it. */
const OPEN_MARKS =
  /(?=[*~_])(?:(?<!\d)(?:\*\*+|~~+)|(?:\*\*+|~~+)(?!\d)|(?<![\p{L}\p{N}])(?:\*(?=\p{L})|__+(?![\p{L}\p{N}]))|(?<=\p{L})\*(?![\p{L}\p{N}]))/gu;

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
