/** Normalises labels, so that different spellings of the same words can be compared. */

const WORD_SEPARATORS = /[\s\-_/.,:;+&·]+/;

/** Suffixes to replace in words of at least `length` characters. Only the first matching entry applies. */
const LABEL_SUFFIXES: readonly [suffix: string, becomes: string, length: number][] = [
  ['ungen', 'ung', 6],
  ['ies', 'y', 4],
  ['ern', 'er', 6],
  ['en', '', 5],
  ['es', '', 5],
  ['s', '', 4],
  ['e', '', 5],
];

export const foldLabel = (text: string): string =>
  text
    .toLowerCase()
    .replaceAll('ß', 'ss')
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '');

export const labelWords = (label: string): string[] =>
  foldLabel(label).split(WORD_SEPARATORS).filter(Boolean);

export function stemWord(word: string): string {
  const row = LABEL_SUFFIXES.find(
    ([suffix, , length]) =>
      word.length >= length && word.endsWith(suffix) && !(suffix === 's' && word.endsWith('ss')),
  );
  return row ? word.slice(0, -row[0].length) + row[1] : word;
}

export const joinedLabelKey = (label: string): string => labelWords(label).join('');
export const stemmedLabelKey = (label: string): string => labelWords(label).map(stemWord).join('');

/** Returns the numbers in a label. Labels with different numbers mean different things: Q3 is not Q4. */
export const labelDigits = (label: string): string => (label.match(/\d+/g) ?? []).join(' ');
