const TERM_MAX = 200;

/** Returns the new terms in a text, each only once. Upper and lower case don't matter. */
export function parseTermList(text: string, known: readonly string[]): string[] {
  const seen = new Set(known.map((term) => term.trim().toLowerCase()));
  return text
    .split(/[\n,;]+/)
    .map((piece) => piece.trim().slice(0, TERM_MAX))
    .filter((term) => {
      const key = term.toLowerCase();
      if (!term || seen.has(key)) return false;
      seen.add(key);
      return true;
    });
}
