const TERM_MAX = 200;

/** The terms that a text lists and that aren't known yet, each once, however it is written. */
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
