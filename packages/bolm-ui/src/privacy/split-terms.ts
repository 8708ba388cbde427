/** A text that the service replaces with a placeholder before an AI reads it. */
export interface PseudonymTerm {
  original: string;
  placeholder: string;
  type: string;
}

type TermPiece<T> = string | { term: T; text: string };

export const escapePattern = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

/** Returns a pattern that matches only whole words, so that "Anna" isn't found in "Annahme". */
const whole = (text: string) =>
  `${/^[\p{L}\p{N}]/u.test(text) ? '(?<![\\p{L}\\p{N}])' : ''}${escapePattern(text)}${
    /[\p{L}\p{N}]$/u.test(text) ? '(?![\\p{L}\\p{N}])' : ''
  }`;

/** Splits a text into terms and the text between them. Where several terms begin, the longest one counts. */
export function splitTerms<T extends Pick<PseudonymTerm, 'original'>>(
  text: string,
  terms: readonly T[],
): TermPiece<T>[] {
  const wanted = terms
    .filter(({ original }) => original.trim())
    .sort((a, b) => b.original.length - a.original.length);
  if (!wanted.length || !text) return text ? [text] : [];

  const byText = new Map<string, T>();
  for (const term of wanted) if (!byText.has(term.original)) byText.set(term.original, term);
  const pieces: TermPiece<T>[] = [];
  let end = 0;
  for (const match of text.matchAll(new RegExp([...byText.keys()].map(whole).join('|'), 'gu'))) {
    if (match.index > end) pieces.push(text.slice(end, match.index));
    pieces.push({ term: byText.get(match[0]) as T, text: match[0] });
    end = match.index + match[0].length;
  }
  if (end < text.length) pieces.push(text.slice(end));
  return pieces;
}
