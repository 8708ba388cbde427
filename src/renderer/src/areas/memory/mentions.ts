const WORD = /[\p{L}\p{N}]/u;
const MIN_LENGTH = 4;

/** The kind of each character, by its code: 0 = not checked yet, 1 = a letter or digit of any script, 2 = neither. */
const kinds = new Uint8Array(0x10000);

function isWordAt(text: string, index: number): boolean {
  const code = text.charCodeAt(index);
  if (code >= 0xd800 && code < 0xe000) {
    // Half of a surrogate pair can't be classified on its own.
    const first = code >= 0xdc00 ? index - 1 : index;
    return WORD.test(String.fromCodePoint(text.codePointAt(first) ?? 0));
  }
  if (!kinds[code]) kinds[code] = WORD.test(String.fromCharCode(code)) ? 1 : 2;
  return kinds[code] === 1;
}

/**
 * Returns a function that finds which of the names a text mentions, as whole words and in any case. It makes a single
 * pass over the text: one pattern per name would be too slow for many names and texts.
 */
export function nameFinder<T>(names: Iterable<readonly [name: string, value: T]>) {
  const values = new Map<string, T>();
  /** The lengths of the names, grouped by the first characters of the names. */
  const lengths = new Map<string, Set<number>>();
  for (const [raw, value] of names) {
    const name = raw.trim().toLowerCase();
    if (name.length < MIN_LENGTH) continue;
    values.set(name, value);
    const start = name.slice(0, MIN_LENGTH);
    const known = lengths.get(start);
    if (known) known.add(name.length);
    else lengths.set(start, new Set([name.length]));
  }
  return (text: string): Set<T> => {
    const found = new Set<T>();
    const folded = text.toLowerCase();
    let afterWord = false;
    for (let index = 0; index + MIN_LENGTH <= folded.length; index++) {
      const starts = !afterWord;
      afterWord = isWordAt(folded, index);
      const possible = starts && lengths.get(folded.substring(index, index + MIN_LENGTH));
      if (!possible) continue;
      for (const length of possible) {
        const end = index + length;
        if (end > folded.length || (end < folded.length && isWordAt(folded, end))) continue;
        const value = values.get(folded.substring(index, end));
        if (value !== undefined) found.add(value);
      }
    }
    return found;
  };
}
