import type { AlignType, BlockContent, List, ListItem, PhrasingContent, TableRow, Text } from 'mdast';

/*
 * Parses simple blocks without the full parser, which is slow: a paragraph with a few marked words, a heading, a list,
 * a quote, a fenced code block, a table. Most blocks that people and agents write are like that. If the result isn't
 * certain, the full parser takes over. A test checks that both return the same tree.
 */

const WORDS = '([\\p{L}\\p{N}](?:[^*~`[\\]\\n]*[\\p{L}\\p{N}])?)';
/** Matches marked words that begin and end with a letter or digit, code on one line, links, and bare web addresses. */
const INLINE = new RegExp(
  [
    `(?<!\\*)\\*\\*${WORDS}\\*\\*(?!\\*)`,
    `(?<![*\\p{L}\\p{N}])\\*${WORDS}\\*(?![*\\p{L}\\p{N}])`,
    `(?<!~)~~${WORDS}~~(?!~)`,
    '(?<!`)`([^`\\s](?:[^`\\n]*[^`\\s])?)`(?!`)',
    `(?<!!)\\[${WORDS}\\]\\((https?://[\\w./?=%#:+,-]+)\\)`,
    '(?<=^|[ \\n(])(https?://[a-z0-9-]+(?:\\.[a-z0-9-]+)*\\.[a-z]+(?:/(?:[\\w/.?=%#+-]*[a-zA-Z0-9/])?)?)(?=[.,;:!?)]*(?:[ \\n]|$))',
  ].join('|'),
  'gu',
);
/** Matches characters that could have a special meaning in Markdown. */
const DOUBTFUL = /[\\`*_[\]<>&|~\t]|[\w.+-]@|:\/\/|www\.| \n| $/i;

function inline(text: string): PhrasingContent[] | null {
  const nodes: PhrasingContent[] = [];
  let end = 0;
  /** The text without marks, code and addresses. Separators prevent a match of `DOUBTFUL` across two pieces. */
  let plain = '';
  if (/[*`~[]|:\/\//.test(text)) {
    for (const match of text.matchAll(INLINE)) {
      const [written, strong, emphasis, deleted, code, label, url, address] = match;
      const before = text.slice(end, match.index);
      if (before) nodes.push({ type: 'text', value: before });
      end = match.index + written.length;
      const words = strong ?? emphasis ?? deleted ?? label ?? '';
      plain += `${before}\u2060${words}\u2060`;
      const children: [Text] = [{ type: 'text', value: words }];
      if (code !== undefined) nodes.push({ type: 'inlineCode', value: code });
      else if (address !== undefined)
        nodes.push({ type: 'link', title: null, url: address, children: [{ type: 'text', value: address }] });
      else if (url !== undefined) nodes.push({ type: 'link', title: null, url, children });
      else nodes.push({ type: strong ? 'strong' : emphasis ? 'emphasis' : 'delete', children });
    }
  }
  const rest = text.slice(end);
  if (rest) nodes.push({ type: 'text', value: rest });
  return DOUBTFUL.test(plain + rest) ? null : nodes;
}

/** Every line must begin with a letter or a mark, because digits, dashes and spaces may begin another kind of block. */
const isParagraph = (text: string) =>
  /^(?:\p{L}|\*{1,2}\p{L}|`[^`]|\[\p{L})[^\n]*(?:\n(?:\p{L}|\*{1,2}\p{L}|`[^`]|\[\p{L})[^\n]*)*$/u.test(text);

function paragraph(text: string): BlockContent | null {
  const children = isParagraph(text) ? inline(text) : null;
  return children && { type: 'paragraph', children };
}

function heading(text: string): BlockContent | null {
  const [, marks, title] = /^(#{1,6}) ([^\n#]+)$/.exec(text) ?? [];
  const children = marks && title && !title.startsWith(' ') ? inline(title) : null;
  return children && { type: 'heading', depth: marks?.length as 1, children };
}

function code(text: string): BlockContent | null {
  const [, lang, body] = /^```([a-z0-9+#-]*)\n((?:[\s\S]*\n)?)```$/i.exec(text) ?? [];
  if (body === undefined || /^ {0,3}```/m.test(body)) return null;
  return { type: 'code', lang: lang || null, meta: null, value: body.slice(0, -1) };
}

/** The maximum nesting of a list. Deeper lists are rare, and left to the full parser. */
const MOST_LEVELS = 5;

/** Parses a list. Nested lists must follow right below their item; only flat lists may have empty lines in between. */
function list(text: string, levels = MOST_LEVELS): List | null {
  if (levels === 0) return null;
  const start = /^(\d{1,9})\. /.exec(text)?.[1];
  const marker = start === undefined ? /^- / : /^\d{1,9}\. /;
  const items: { words: string; number: number; indent: number; below: string[] }[] = [];
  let spread = false;
  let blank = false;
  for (const line of text.split('\n')) {
    const last = items.at(-1);
    const mark = marker.exec(line)?.[0];
    if (mark) {
      items.push({
        words: line.slice(mark.length),
        number: Number.parseInt(mark, 10),
        indent: mark.length,
        below: [],
      });
      spread ||= blank;
      blank = false;
    } else if (line === '' && !blank) blank = true;
    else if (last && !blank && line.startsWith(' '.repeat(last.indent)))
      last.below.push(line.slice(last.indent));
    else return null;
  }
  const ordered = start !== undefined;
  const children: ListItem[] = [];
  for (const { words, number, below } of items) {
    const box = /^\[([ x])\] /.exec(words)?.[1];
    const item = paragraph(box ? words.slice(4) : words);
    // Right below a paragraph, a numbered list can begin only with 1.
    const nested =
      below.length > 0 && /^(?:-|1\.) /.test(below[0]!) ? list(below.join('\n'), levels - 1) : null;
    if (!item || (below.length > 0 && (!nested || spread))) return null;
    const checked = box ? box === 'x' : null;
    children.push({
      type: 'listItem',
      spread: false,
      checked,
      children: nested ? [item, nested] : [item],
      data: { number },
    });
  }
  return { type: 'list', ordered, start: ordered ? Number(start) : null, spread, children };
}

function quote(text: string): BlockContent | null {
  if (!/^> [^\n]*(?:\n> [^\n]*)*$/.test(text)) return null;
  const words = paragraph(text.replace(/^> /gm, ''));
  return words && { type: 'blockquote', children: [words] };
}

function alignment(cell: string): AlignType {
  const left = cell.startsWith(':');
  if (cell.endsWith(':')) return left ? 'center' : 'right';
  return left ? 'left' : null;
}

function table(text: string): BlockContent | null {
  if (!/^\|[^\n]*\|\n\|(?: *:?-+:? *\|)+(?:\n\|[^\n]*\|)*$/.test(text)) return null;
  const [head = [], marks = [], ...body] = text.split('\n').map((line) =>
    line
      .slice(1, -1)
      .split('|')
      .map((cell) => cell.replace(/^[ \t]+|[ \t]+$/g, '')),
  );
  if (head.length !== marks.length) return null;
  const rows: TableRow[] = [];
  for (const cells of [head, ...body]) {
    const row: TableRow = { type: 'tableRow', children: [] };
    for (const cell of cells) {
      const children = inline(cell);
      if (!children) return null;
      row.children.push({ type: 'tableCell', children });
    }
    rows.push(row);
  }
  return { type: 'table', align: marks.map(alignment), children: rows };
}

/** Returns the block if the text is a single simple one, or null if it needs the full parser. */
export function quickParse(text: string): BlockContent | null {
  // The full parser replaces null characters, and recognises other line ends than the patterns.
  if (/[\0\r\u2028\u2029]/.test(text)) return null;
  switch (text[0]) {
    case '#':
      return heading(text);
    case '|':
      return table(text);
    case '-':
      return list(text);
    case '>':
      return quote(text);
    case '`':
      return code(text) ?? paragraph(text);
    default:
      return /^\d/.test(text) ? list(text) : paragraph(text);
  }
}
