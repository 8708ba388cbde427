/** Puts together what was recognised in pieces. */

const wordsOf = (text: string): string[] => text.split(/\s+/).filter(Boolean);
const bare = (word: string): string => word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

/**
 * What a new transcript says beyond the words that are already shown. Those may be written anew in it, and be more or
 * fewer: they end where the two are most alike.
 */
export function textAfter(shown: string, transcript: string): string {
  const words = wordsOf(transcript);
  const heard = words.map(bare);
  /** In how many words what is shown differs from so many of the new ones. */
  let differences = [0, ...heard.map((_, i) => i + 1)];
  for (const [i, known] of wordsOf(shown).map(bare).entries()) {
    const row = [i + 1];
    for (const [j, word] of heard.entries()) {
      const other = differences[j]! + (word === known ? 0 : 1);
      row.push(Math.min(other, differences[j + 1]! + 1, row[j]! + 1));
    }
    differences = row;
  }
  // Rather one word less than one twice.
  return words.slice(differences.lastIndexOf(Math.min(...differences))).join(' ');
}

const MOST_OVERLAP = 8;
const LEAST_LETTERS = 4;

/** A cut within a word makes both pieces begin and end with it: it is kept once. */
export function joinPiece(text: string, piece: string): string {
  const [before, after] = [text.trim(), piece.trim()];
  if (!before || !after) return before || after;
  const [last, next] = [wordsOf(before), wordsOf(after)];
  const overlap = overlapOf(last.map(bare), next.map(bare));
  if (overlap === last.length) return after;
  return [before, ...next.slice(overlap)].join(' ');
}

function overlapOf(last: string[], next: string[]): number {
  for (let size = Math.min(last.length, next.length); size > 0; size -= 1) {
    if (size > MOST_OVERLAP && size !== last.length) continue;
    const end = last.slice(-size);
    if (end.some((word, i) => !word || word !== next[i])) continue;
    // A single short word is more likely said twice.
    return size === 1 && end[0]!.length < LEAST_LETTERS ? 0 : size;
  }
  return 0;
}

export const mergePieces = (pieces: readonly (string | undefined)[]): string =>
  pieces.reduce<string>((text, piece) => joinPiece(text, piece ?? ''), '');

export function setPiece(pieces: readonly string[], index: number, text: string): string[] {
  const copy = [...pieces];
  if (Number.isInteger(index) && index >= 0) copy[index] = text;
  return copy;
}

/** How many characters at the end of a growing transcript may still change. */
export function unstableLength(text: string, stable: string): number {
  const [all, sure] = [text.trim(), stable.trim()];
  return sure && all.startsWith(sure) ? all.slice(sure.length).trim().length : all.length;
}
