import type { Nodes, Root } from 'mdast';
import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmFromMarkdown } from 'mdast-util-gfm';
import { gfm } from 'micromark-extension-gfm';
import type { Construct, Extension } from 'micromark-util-types';
import { chatSyntax, typedNumbers, typedSigns } from './chat-syntax';
import { hasChildren } from './nodes';
import { quickParse } from './quick-parse';

/** The maximum nesting. Functions that walk a much deeper tree would exhaust the stack. */
const MOST_LEVELS = 200;

const isDeeper = (node: Nodes, levels: number): boolean =>
  levels === 0 || (hasChildren(node) && node.children.some((child) => isDeeper(child, levels - 1)));

/**
 * A text that takes longer to parse is shown as written. Unusual texts can take quadratic time or worse, and could
 * block the page for minutes. Ordinary messages of the maximum size take a fraction of this limit.
 */
const LONGEST_MS = 2_000;

/** Matches a line with 100 marks of lists, quotes or footnotes in front. Thousands would block the page for a minute. */
const MANY_MARKS = /^[\uFEFF \t]*(?:(?:>|\[\^(?:\\.|[^\]\\\s])+\]:|(?:[-+*]|\d{1,9}[.)])[ \t])[ \t]*){100}/m;

class TakesTooLong extends Error {}

let deadline = 0;

const checkTime = () => {
  if (performance.now() > deadline) throw new TakesTooLong();
};

/** Never matches. The parser tries it on every line and at every closing bracket, and so checks the time. */
const watch: Construct = {
  tokenize(_effects, _ok, nok) {
    checkTime();
    return nok;
  },
};
const watchTime: Extension = {
  // `watch` is registered for every marker too: constructs under `null` aren't tried if the marker's own one matches.
  document: Object.fromEntries(
    [null, ...'>-+*0123456789'].map((sign) => [sign?.charCodeAt(0) ?? 'null', watch]),
  ),
  text: { 93: watch },
  insideSpan: {
    null: [
      {
        resolveAll(events) {
          checkTime();
          return events;
        },
      },
    ],
  },
};

// A single tilde doesn't strike text out.
const extension = gfm({ singleTilde: false });
const mdastExtensions = [...gfmFromMarkdown(), typedNumbers];
const full = { extensions: [extension, typedSigns, watchTime], mdastExtensions };

/**
 * Syntax for texts without addresses. To find bare addresses, the parser must stop at every letter, which is slow.
 * Only the constructs for addresses begin with a letter or digit, and the first tree extension is that for addresses.
 */
const withoutAddresses = {
  extensions: [
    {
      ...extension,
      text: Object.fromEntries(
        Object.entries(extension.text ?? {}).filter(([code]) =>
          /[[\]~]/.test(String.fromCharCode(Number(code))),
        ),
      ),
    },
    typedSigns,
    watchTime,
  ],
  mdastExtensions: mdastExtensions.slice(1),
};

/** `doc`: a Markdown file rather than a chat text. */
export function parseMarkdown(text: string, doc = false): Root {
  const quick = quickParse(text.replace(/(?<![ \n])[ \n]+$/, ''));
  if (quick) return { type: 'root', children: [quick] };
  if (MANY_MARKS.test(text)) return asWritten(text);
  deadline = performance.now() + LONGEST_MS;
  const { extensions, mdastExtensions } = /@|:\/\/|www\./i.test(text) ? full : withoutAddresses;
  try {
    const tree = fromMarkdown(text, {
      extensions: doc ? extensions : [...extensions, chatSyntax(text)],
      mdastExtensions,
    });
    return isDeeper(tree, MOST_LEVELS) ? asWritten(text) : tree;
  } catch (failure) {
    if (failure instanceof TakesTooLong) return asWritten(text);
    throw failure;
  }
}

export const asWritten = (value: string): Root => ({
  type: 'root',
  children: [{ type: 'paragraph', children: [{ type: 'text', value }] }],
});

const LIST_ITEM = /^([-+*]|\d{1,9}[.)])( +|$)/;
const RULE = /^([-*_])(?:[ \t]*\1){2,}[ \t]*$/;

/** Returns how far the content is indented if a list item begins on this line, else 0. */
function itemIndent(line: string): number {
  const [, marker, blanks] = LIST_ITEM.exec(line) ?? [];
  // Items that begin with an empty line or a tab have different rules, so they aren't handled here.
  if (!marker || RULE.test(line) || !/^[^ \t]/.test(line.slice(marker.length + (blanks?.length ?? 0))))
    return 0;
  return marker.length + (blanks && blanks.length < 5 ? blanks.length : 1);
}

/**
 * Splits a text where a top-level block certainly ends, so that only the end of a growing answer is parsed again. If
 * splitting could change the meaning (references, footnotes, raw HTML, a byte order mark), the text stays whole.
 * Markdown treats only spaces and tabs as blank, so `\s` and `trim` would match too much.
 */
export function splitBlocks(text: string): string[] {
  if (!text.includes('\n\n') || /\]:|\[\^|^ {0,3}<|[\r\uFEFF]/m.test(text)) return [text];
  const blocks: string[] = [];
  let start = 0;
  let fence = '';
  let item = 0;
  let staysOpen = false;
  let blankBefore = false;
  /** The marker of the flat list that the block consists of so far; empty for all other blocks. */
  let flatList = '';
  for (let at = 0; at < text.length; ) {
    const newline = text.indexOf('\n', at);
    const end = newline < 0 ? text.length : newline;
    const line = text.slice(at, end);
    const indent = line.search(/[^ \t]/);
    at = end + 1;
    if (indent < 0) {
      blankBefore = true;
      continue;
    }
    const marker = indent < 4 ? /^ *(`{3,}|~{3,})/.exec(line)?.[1] : undefined;
    if (fence) {
      if (marker?.startsWith(fence) && /^[ \t]*$/.test(line.slice(indent + marker.length))) fence = '';
      blankBefore = false;
      continue;
    }
    const lists = /^ {0,3}(?:[-+*]|\d{1,9}[.)])(?:[ \t]|$)/.test(line);
    if (indent > 0 && indent < item) item = 0;
    if (indent === 0) {
      // Within a paragraph, and after indented code, a numbered list can begin only with 1.
      const mayBegin = item > 0 || (blankBefore && !staysOpen) || !/^(?!1[.)])\d/.test(line);
      item = mayBegin ? itemIndent(line) : 0;
      const sign = item > 0 && !/```|~~~/.test(line) ? (/^\d*(.)/.exec(line)?.[1] ?? '') : '';
      // After an empty line, a new block begins, unless the lines above can change how the parser reads this one. That
      // is possible for items without words, and for items and quotes that follow a list or indented code.
      if (
        blankBefore &&
        !(lists && /^\S+[ \t]*$/.test(line)) &&
        (!(staysOpen && (lists || line.startsWith('>'))) || (flatList && sign && sign !== flatList))
      ) {
        const from = end - line.length;
        blocks.push(text.slice(start, from - 1));
        start = from;
        staysOpen = false;
      }
      if (start === end - line.length) flatList = sign;
      else if (sign !== flatList) flatList = '';
    } else flatList = '';
    staysOpen ||= lists || /^(?: {4}| {0,3}\t)/.test(line);
    blankBefore = false;
    // A fence inside a list item ends at the end of the item, at the latest.
    if (!marker || (item > 0 && indent >= item)) continue;
    if (indent > 0) break;
    // Inline code at the start of a paragraph looks the same, but ends on the same line.
    if (marker.startsWith('~') || !line.slice(marker.length).includes('`')) fence = marker;
  }
  blocks.push(text.slice(start));
  return blocks;
}
