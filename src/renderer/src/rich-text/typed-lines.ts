import { keepSigns, RECKONED } from '@shared/without-marks';
import type { Nodes, Root } from 'mdast';
import { normalizeHref } from './links';
import { hasChildren } from './nodes';

/*
 * Lines that Markdown takes for something else than people mean by them in a chat. Here they get the signs that make
 * them text in Markdown too.
 */

/** To its closing fence, or to the end of the text. */
const FENCED = /^[ \t>]*(```|~~~)[\s\S]*?(?:^[ \t>]*\1|$(?![\s\S]))/;
/** Without an empty one between them. */
const LINES = /(?:^(?![ \t>]*(?:```|~~~)).*\S.*\n?)+/;
const FENCED_OR_LINES = new RegExp(`${FENCED.source}|${LINES.source}`, 'gm');
/** A list, HTML or code, where a tab means something else, or no sign can stand for it. */
const NO_ROWS = /^[ \t]*(?:[-+*][ \t]|\d{1,9}[.)][ \t]|<)|`/m;

/** Rows of a spreadsheet that begin with an empty cell: a tab there would indent them. */
const keepFirstCells = (lines: string) =>
  /[^\t\n]\t+[^\t\n]/.test(lines) && !NO_ROWS.test(lines)
    ? lines.replace(/^\t+/gm, (tabs) => '&#9;'.repeat(tabs.length))
    : lines;

/** A quoted line and the marks of the next one. */
const QUOTED = /^(>[> ]*).*\n(?=([> ]*))/gm;
const levels = (marks: string) => marks.split('>').length;
/** Ends a quote before the answer below it, which would be taken for a part of it. */
const endQuote = (line: string, marks: string, next: string) =>
  levels(next) < levels(marks) ? `${line}${next}\n` : line;

/** "24. - 26. Dezember" would begin a list within a list. */
const FROM_TO = /^([ \t>]*(?:[-+*][ \t]+)?\d{1,9}\. +)(?=[-+] +\d)/gm;

export const keepTypedLines = (text: string): string =>
  text.replace(FENCED_OR_LINES, (lines, fence) =>
    fence
      ? lines
      : keepFirstCells(lines).replace(RECKONED, keepSigns).replace(QUOTED, endQuote).replace(FROM_TO, '$1\\'),
  );

const KINDS = new Set(['definition', 'footnoteDefinition', 'footnoteReference', 'linkReference']);

/**
 * Gives the text in which lines such as "[Kunde]: Sonnenschein", "[1]: https://…" and "[^1]: ohne Versand" are shown,
 * or null when its tree has none. What refers to an address or a footnote still finds it.
 */
export function showDefinitions(text: string, tree: Root): string | null {
  if (!text.includes(']:')) return null;
  const nodes: Nodes[] = [];
  const collect = (node: Nodes) => {
    if (KINDS.has(node.type)) nodes.push(node);
    if (hasChildren(node)) (node.children as Nodes[]).forEach(collect);
  };
  collect(tree);
  const addresses = new Map<string, string>();
  const footnotes = new Set<string>();
  for (const node of nodes) {
    if (node.type === 'footnoteReference') footnotes.add(node.identifier);
    if (node.type === 'definition' && normalizeHref(node.url) && !addresses.has(node.identifier))
      addresses.set(node.identifier, node.url);
  }
  /** Sources keep their brackets. Two side by side aren't a link of the first one's name. */
  const source = (written: string, name: string) =>
    addresses.has(name) ? `[\\[${name}\\]]${written}` : `\\${written}`;

  let shown = '';
  let end = 0;
  for (const node of nodes) {
    const start = node.position!.start.offset!;
    const written = text.slice(start, node.position!.end.offset);
    if (
      node.type === 'definition' ||
      (node.type === 'footnoteDefinition' && !footnotes.has(node.identifier))
    ) {
      shown += `${text.slice(end, start)}\\`;
      end = start;
    } else if (node.type === 'linkReference' && /^(?:\[\d+\]){1,2}$/.test(written)) {
      shown += text.slice(end, start) + written.replace(/\[(\d+)\]/g, source);
      end = start + written.length;
    }
  }
  if (!shown) return null;
  const definitions = [...addresses].map(([name, address]) => `[${name}]: <${address}>`);
  return [...definitions, '', shown + text.slice(end)].join('\n');
}
