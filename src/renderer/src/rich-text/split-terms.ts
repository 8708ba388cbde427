/** A personal detail that stays on this side: the model reads the placeholder in its stead. */
export interface PseudonymTerm {
  original: string;
  placeholder: string;
  type: string;
}

export interface TermPiece<T extends PseudonymTerm> {
  text: string;
  term: T | null;
}

const fold = (text: string) => text.replace(/\s+/g, ' ').trim().toLowerCase();

const patterns = new WeakMap<readonly PseudonymTerm[], RegExp | null>();

/** One pattern for all terms, the longest first, so that a full name wins over its parts. */
function patternOf(terms: readonly PseudonymTerm[]): RegExp | null {
  let pattern = patterns.get(terms);
  if (pattern === undefined) {
    const words = terms
      .map((term) => term.original)
      .filter((word) => word.trim())
      .sort((a, b) => b.length - a.length)
      .map((word) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'));
    pattern = words.length
      ? new RegExp(`(?<![\\p{L}\\p{N}])(?:${words.join('|')})(?![\\p{L}\\p{N}])`, 'gu')
      : null;
    patterns.set(terms, pattern);
  }
  return pattern;
}

/** Cuts a text into plain pieces and pieces that are one of the terms; blocked values stay plain. */
export function splitTerms<T extends PseudonymTerm>(
  text: string,
  terms: readonly T[],
  blocked: readonly string[] = [],
): TermPiece<T>[] {
  const pattern = patternOf(terms);
  if (!pattern) return [{ text, term: null }];
  const refused = new Set(blocked.map(fold));
  const pieces: TermPiece<T>[] = [];
  let end = 0;
  for (const match of text.matchAll(pattern)) {
    const term = terms.find((each) => each.original === match[0]);
    if (!term || refused.has(fold(term.original))) continue;
    if (match.index > end) pieces.push({ text: text.slice(end, match.index), term: null });
    pieces.push({ text: match[0], term });
    end = match.index + match[0].length;
  }
  if (end < text.length) pieces.push({ text: text.slice(end), term: null });
  return pieces;
}
