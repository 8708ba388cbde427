const wordsOf = (query: string): string[] => query.toLowerCase().split(/\s+/).filter(Boolean);

/** Returns whether every word of the query occurs in one of the fields. An empty query matches nothing. */
export function matchesAllWords(query: string, ...fields: (string | null | undefined)[]): boolean {
  const words = wordsOf(query);
  if (words.length === 0) return false;
  const text = fields
    .map((field) => field ?? '')
    .join('\n')
    .toLowerCase();
  return words.every((word) => text.includes(word));
}

/** Shortens a text to one line of about `max` characters, which starts shortly before the first match. */
export function snippetAround(text: string, query: string, max = 120, lead = 32): string {
  const line = text.replace(/\s+/g, ' ').trim();
  if (line.length <= max) return line;
  const lower = line.toLowerCase();
  const hits = wordsOf(query)
    .map((word) => lower.indexOf(word))
    .filter((at) => at >= 0);
  const hit = Math.min(...hits);
  if (hits.length === 0 || hit < max - 40) return `${line.slice(0, max - 1).trimEnd()}…`;
  let start = Math.max(0, hit - lead);
  const blank = line.indexOf(' ', start);
  if (blank >= 0 && blank < hit) start = blank + 1;
  const end = start + max;
  return `…${line.slice(start, end).trimEnd()}${end < line.length ? '…' : ''}`;
}

interface TextRun {
  s: string;
  hit: boolean;
}

/** Splits a text into the parts that match a word of the query and those between them. */
export function splitHighlights(text: string, query: string): TextRun[] {
  const lower = text.toLowerCase();
  const marked = new Uint8Array(text.length);
  for (const word of new Set(wordsOf(query))) {
    for (let at = lower.indexOf(word); at >= 0; at = lower.indexOf(word, at + word.length))
      marked.fill(1, at, at + word.length);
  }
  const runs: TextRun[] = [];
  let start = 0;
  for (let at = 1; at <= text.length; at++) {
    if (at < text.length && marked[at] === marked[start]) continue;
    runs.push({ s: text.slice(start, at), hit: marked[start] === 1 });
    start = at;
  }
  return runs.length > 0 ? runs : [{ s: text, hit: false }];
}
