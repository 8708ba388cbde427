/** Letters of ours, also those that are written as a letter and its dots. */
export const LATIN = '\\p{Script=Latin}\\u0300-\\u036f';

export const WORD = String.raw`[\p{L}\p{N}]`;

/** Written so that a long text without an end is read only once. */
const ADDRESS = String.raw`\((?:<[^<>\n]*>|(?:[^()\s]|\([^()]*\))*)(?:\s+"[^"]*")?\)`;

/** A sign between word characters, as in 80*40 and snake_case, is no mark. */
const emphasis = (sign: string) => {
  const within = `(?:[^${sign}\\n]|(?<=${WORD})[${sign}](?=${WORD}))*?`;
  return new RegExp(
    String.raw`[${sign}](?<![\p{L}\p{N}_*\\].)(?=\S)(${within}[^\s\\${sign}])[${sign}](?![\p{L}\p{N}_*])`,
    'gu',
  );
};

const DRIVE = `(?<!${WORD})[A-Za-z]:`;
const SHARE = String.raw`(?<!${WORD}|\\|${DRIVE})\\\\(?=${WORD})`;
/** Folders, whose names may hold blanks. */
const FOLDERS = String.raw`[^\n,;:*?"<>|]{0,200}`;
/** In "P:\_Vorlagen" and "\\nas\projekte" the strokes are part of the name: they make no mark a sign. */
export const PATH_STROKE = String.raw`${SHARE}|(?<=${DRIVE}(?:\\[^\\]${FOLDERS})?|${SHARE}${FOLDERS})\\(?!\\)`;
const STROKES = new RegExp(String.raw`(?=\\)(?:(${PATH_STROKE})|\\([!-/:-@[-\x60{-~]))`, 'gu');

/** Lines of "+ 5 %" and "- 3 %" reckon: their signs are no bullets. */
export const RECKONED = /(?:^[-+] +\d.*\n?)+/gm;
export const keepSigns = (lines: string): string =>
  /^\+/m.test(lines) ? lines.replace(/^(?=[-+])/gm, '\\') : lines;

/** A 1 that is repeated means "count for me". */
const COUNTED = /^([^\S\n]*)1[.)] .*(?:\n{1,2}\1(?=1[.)] ).*)+/gm;
const count = (list: string) => {
  let number = 0;
  return list.replace(/^([^\S\n]*)1(?=[.)] )/gm, (_, indent) => `${indent}${++number}`);
};

/**
 * Makes one line of a Markdown text, with something else in place of its code and its pictures.
 *
 * The order matters: code blocks go first, so marks inside them vanish with them; pictures go before links, so their
 * words aren't read as a link.
 */
export function markRemover(code: string, picture: string): (markdown: string) => string {
  const steps: [pattern: RegExp, replacement: string | ((line: string) => string)][] = [
    // Code that is still being written has no end yet.
    [/(`{3,})[\s\S]*?(?:\1`*|$)/g, code],
    [/^[^\S\n]*~~~[\s\S]*?(?:^[^\S\n]*~~~+|$(?![\s\S]))/gm, code],
    [new RegExp(String.raw`!\[([^[\]]*)\]${ADDRESS}`, 'g'), picture],
    [new RegExp(String.raw`\[([^[\]]+)\]${ADDRESS}`, 'g'), '$1'],
    // At a line's start: quotes, the line below a table's head, rules, headings, bullets, boxes. Numbers are words.
    [/^(?:[^\S\n]*>)+/gm, ''],
    [/^[|: \t]*-(?:-|[: \t]*\|)[|:\- \t]*$/gm, ' '],
    [/^[^\S\n]*(?:[-*_][^\S\n]*){3,}$/gm, ' '],
    [/^[^\S\n]*#{1,6}\s+/gm, ''],
    [RECKONED, keepSigns],
    [/^[^\S\n]*[-*+]\s+(?:\[[ xX]\]\s+)?/gm, ''],
    [/^([^\S\n]*\d+[.)]\s+)\[[ xX]\]\s+/gm, '$1'],
    [COUNTED, count],
    [/\|/g, ' '],
    // A backtick right after a letter is an apostrophe.
    [new RegExp(`(?<![${LATIN}])\`([^\`]*)\``, 'gu'), '$1'],
    [/(?<![A-Za-z0-9_*\\])(\*\*|__)(?!\1)(?=\S)([\s\S]{0,999}?[^\s\\])\1(?![A-Za-z0-9_*])/g, '$2'],
    [emphasis('*'), '$1'],
    [emphasis('_'), '$1'],
    [/~~(?=\S)([\s\S]{0,999}?\S)~~/g, '$1'],
    [STROKES, '$1$2'],
    [/\s+/g, ' '],
  ];
  return (markdown) =>
    steps
      .reduce((text, [pattern, replacement]) => text.replace(pattern, replacement as string), markdown)
      .trim();
}
