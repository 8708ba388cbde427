/** Joins the transcripts of speech that was recognised in pieces. */

const wordsOf = (text: string): string[] => text.split(/\s+/).filter(Boolean);
const bare = (word: string): string => word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

/**
 * Returns the words of a new transcript that come after the text already shown. The transcript may have corrected that
 * text, so the function looks for the beginning of the transcript that is most similar to it.
 */
export function textAfter(shown: string, transcript: string): string {
  const words = wordsOf(transcript);
  const heard = words.map(bare);
  /** At index n: the edit distance, in words, between the shown words so far and the first n of the transcript. */
  let differences = [0, ...heard.map((_, i) => i + 1)];
  for (const [i, known] of wordsOf(shown).map(bare).entries()) {
    const row = [i + 1];
    for (const [j, word] of heard.entries()) {
      const other = differences[j]! + (word === known ? 0 : 1);
      row.push(Math.min(other, differences[j + 1]! + 1, row[j]! + 1));
    }
    differences = row;
  }
  // If several positions fit equally well, the last one is used: a missing word is better than a repeated one.
  return words.slice(differences.lastIndexOf(Math.min(...differences))).join(' ');
}

const MOST_OVERLAP = 8;
const LEAST_LETTERS = 4;

/** Joins two transcripts. Words that end the first one and also begin the second one are kept once. */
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
    // If the only common word is short, the person probably said it twice.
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

/** Returns how many characters at the end of a growing transcript may still change. */
export function unstableLength(text: string, stable: string): number {
  const [all, sure] = [text.trim(), stable.trim()];
  return sure && all.startsWith(sure) ? all.slice(sure.length).trim().length : all.length;
}
