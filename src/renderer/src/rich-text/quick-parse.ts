import type { AlignType, BlockContent, ListItem, PhrasingContent, TableRow, Text } from 'mdast';

/*
 * Parsing is what costs in Markdown, and most blocks that people and agents write are simple: a paragraph with
 * a few marked words, a flat list, a fenced code block, a table. These are read here, one pattern each, and only
 * where the pattern leaves no doubt; everything else is the parser's. A test holds both to the same result.
 */

const WORDS = '([\\p{L}\\p{N}](?:[^*~`[\\]\\n]*[\\p{L}\\p{N}])?)';
/** Marked words whose ends touch a letter or digit, code on one line, links to plain web addresses. */
const INLINE = new RegExp(
  [
    `(?<!\\*)\\*\\*${WORDS}\\*\\*(?!\\*)`,
    `(?<!\\*)\\*${WORDS}\\*(?!\\*)`,
    `(?<!~)~~${WORDS}~~(?!~)`,
    '(?<!`)`([^`\\s](?:[^`\\n]*[^`\\s])?)`(?!`)',
    `(?<!!)\\[${WORDS}\\]\\((https?://[\\w./?=%#:+,-]+)\\)`,
  ].join('|'),
  'gu',
);
/** What could mean more than itself. */
const DOUBTFUL = /[\\`*_[\]<>&|~\r\t\0]|[\w.+-]@|:\/\/|www\.| \n| $/i;

function inline(text: string): PhrasingContent[] | null {
  const nodes: PhrasingContent[] = [];
  let end = 0;
  /** All plain pieces; the sign between them keeps two from reading as one. */
  let plain = '';
  if (/[*`~[]/.test(text)) {
    for (const match of text.matchAll(INLINE)) {
      const [written, strong, emphasis, deleted, code, label, url] = match;
      const before = text.slice(end, match.index);
      if (before) nodes.push({ type: 'text', value: before });
      end = match.index + written.length;
      const words = strong ?? emphasis ?? deleted ?? label ?? '';
      plain += `${before}\u2060${words}\u2060`;
      const children: [Text] = [{ type: 'text', value: words }];
      if (code !== undefined) nodes.push({ type: 'inlineCode', value: code });
      else if (url !== undefined) nodes.push({ type: 'link', title: null, url, children });
      else nodes.push({ type: strong ? 'strong' : emphasis ? 'emphasis' : 'delete', children });
    }
  }
  const rest = text.slice(end);
  if (rest) nodes.push({ type: 'text', value: rest });
  return DOUBTFUL.test(plain + rest) ? null : nodes;
}

/** Every line must begin with a letter or a mark: digits, dashes and blanks may begin a block. */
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
  const [, lang, body] = /^```([a-z0-9+#-]*)\n((?:[^\r\0]*\n)?)```$/i.exec(text) ?? [];
  if (body === undefined || /^ {0,3}```/m.test(body)) return null;
  return { type: 'code', lang: lang || null, meta: null, value: body.slice(0, -1) };
}

function list(text: string): BlockContent | null {
  const lines = text.split('\n');
  const start = /^(\d{1,9})\. /.exec(text)?.[1];
  const marker = start === undefined ? /^- / : /^\d{1,9}\. /;
  const items: ListItem[] = [];
  for (const line of lines) {
    if (!marker.test(line)) return null;
    const content = line.replace(marker, '');
    const box = /^\[([ x])\] /.exec(content)?.[1];
    const item = paragraph(box ? content.slice(4) : content);
    if (!item) return null;
    items.push({ type: 'listItem', spread: false, checked: box ? box === 'x' : null, children: [item] });
  }
  const ordered = start !== undefined;
  return { type: 'list', ordered, start: ordered ? Number(start) : null, spread: false, children: items };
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
      .map((cell) => cell.trim()),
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

/** The one block that a text is, or null when only the parser can tell. */
export function quickParse(text: string): BlockContent | null {
  switch (text[0]) {
    case '#':
      return heading(text);
    case '|':
      return table(text);
    case '-':
      return list(text);
    case '`':
      return code(text) ?? paragraph(text);
    default:
      return /^\d/.test(text) ? list(text) : paragraph(text);
  }
}
