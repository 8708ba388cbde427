/**
 * Splits a leading block of `key: value` lines off a Markdown text and returns it apart from the
 * body. parseFrontmatter collects lines after the opening `---` and passes them to readRows once
 * `---` or `...` closes the block. Without both marks, the whole text, less a byte order mark, is
 * the body.
 */
interface Frontmatter {
  rows: [key: string, value: string][];
  /** Whether the front matter has further lines that aren't in `rows`. */
  more: boolean;
}

const ROWS_MAX = 12;
const OPENING = /^---[ \t]*\r?\n/;
const CLOSING = /^(?:---|\.\.\.)[ \t]*$/;
const ROW = /^([a-z0-9_][\w \t.-]*):(.*)$/i;

const unquoteValue = (value: string): string =>
  value.length >= 2 && /^["']/.test(value) && value.endsWith(value[0] as string) ? value.slice(1, -1) : value;

function readRows(lines: string[]): Frontmatter | null {
  const rows: Frontmatter['rows'] = [];
  let more = false;
  for (const line of lines) {
    if (!line.trim() || line.trimStart().startsWith('#')) continue;
    const [, key, written = ''] = ROW.exec(line) ?? [];
    const value = unquoteValue(written.trim());
    // Indented lines, list items, empty values and the heads of block scalars have no simple value
    // to show, so they only set `more`, as does a thirteenth pair.
    if (!key || !value || value === '|' || value === '>' || rows.length === ROWS_MAX) more = true;
    else rows.push([key.trim(), value]);
  }
  return rows.length || more ? { rows, more } : null;
}

export function parseFrontmatter(source: string | null | undefined): {
  frontmatter: Frontmatter | null;
  body: string;
} {
  const text = (source ?? '').replace(/^\uFEFF/, '');
  const opening = OPENING.exec(text);
  const lines: string[] = [];
  for (let at = opening?.[0].length ?? text.length; at < text.length; ) {
    const newline = text.indexOf('\n', at);
    const end = newline < 0 ? text.length : newline;
    const line = text.slice(at, end).replace(/\r$/, '');
    at = end + 1;
    // Front matter has at least one line. Otherwise, two horizontal rules in a row would count as front matter.
    if (lines.length && CLOSING.test(line)) return { frontmatter: readRows(lines), body: text.slice(at) };
    // A closing line directly after the opening ends the search.
    if (!lines.length && CLOSING.test(line)) break;
    lines.push(line);
  }
  return { frontmatter: null, body: text };
}
