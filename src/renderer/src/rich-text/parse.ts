import type { Nodes, Root } from 'mdast';
import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmFromMarkdown } from 'mdast-util-gfm';
import { gfm } from 'micromark-extension-gfm';
import type { Construct, Extension } from 'micromark-util-types';
import { chatSyntax, typedNumbers, typedSigns } from './chat-syntax';
import { hasChildren } from './nodes';
import { quickParse } from './quick-parse';

/** Deeper nesting than anyone reads; without an end it would exhaust the stack of whatever walks the tree. */
const MOST_LEVELS = 200;

const isDeeper = (node: Nodes, levels: number): boolean =>
  levels === 0 || (hasChildren(node) && node.children.some((child) => isDeeper(child, levels - 1)));

/**
 * On tangled texts the parser's time grows with the square of their length or worse: a message of the permitted
 * size could hold up the page for minutes. Ordinary texts of that size need a fraction of this.
 */
const LONGEST_MS = 2_000;

class TakesTooLong extends Error {}

let deadline = 0;

const checkTime = () => {
  if (performance.now() > deadline) throw new TakesTooLong();
};

/** Matches nothing; the parser just comes by on every line, at every closing bracket and with every emphasis. */
const watch: Construct = {
  tokenize(_effects, _ok, nok) {
    checkTime();
    return nok;
  },
};
const watchTime: Extension = {
  // Under "null" alone it would never be reached where a marker is accepted.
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

// A single tilde stays text.
const extension = gfm({ singleTilde: false });
const mdastExtensions = [...gfmFromMarkdown(), typedNumbers];
const full = { extensions: [extension, typedSigns, watchTime], mdastExtensions };

/**
 * Bare addresses make the parser stop at every letter. They are the first of the tree's extensions and the
 * only constructs that begin with a word character, so a text without any does without them.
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

/** How far the content of a list item that begins on this line is indented; 0 for any other line. */
function itemIndent(line: string): number {
  const [, marker, blanks] = LIST_ITEM.exec(line) ?? [];
  // An item that begins with an empty line or a tab follows rules of its own.
  if (!marker || RULE.test(line) || !/^[^ \t]/.test(line.slice(marker.length + (blanks?.length ?? 0))))
    return 0;
  return marker.length + (blanks && blanks.length < 5 ? blanks.length : 1);
}

/**
 * Cuts a text where one top-level block surely ends, so that a growing answer is parsed at its end only.
 * Wherever a cut could change the meaning (references, footnotes, raw HTML, a byte order mark) the text stays whole.
 * Only spaces and tabs are blank in Markdown: `\s` and `trim` would take more.
 */
export function splitBlocks(text: string): string[] {
  if (!text.includes('\n\n') || /\]:|\[\^|^ {0,3}<|[\r\uFEFF]/m.test(text)) return [text];
  const blocks: string[] = [];
  let start = 0;
  let fence = '';
  let item = 0;
  let staysOpen = false;
  let blankBefore = false;
  /** The sign of the list that the block is so far, as long as all its items are flat. */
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
      // Within a paragraph, and after indented code, only the number one begins a list.
      const mayBegin = item > 0 || (blankBefore && !staysOpen) || !/^(?!1[.)])\d/.test(line);
      item = mayBegin ? itemIndent(line) : 0;
      const sign = item > 0 && !/```|~~~/.test(line) ? (/^\d*(.)/.exec(line)?.[1] ?? '') : '';
      // After an empty line a further item may still belong to the list before, and the parser holds indented
      // code for open, where not every item may begin; a quote or an item without words has rules of its own.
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
    // A fence inside a list item ends with the item, at the latest.
    if (!marker || (item > 0 && indent >= item)) continue;
    if (indent > 0) break;
    // Inline code that begins a paragraph looks alike but has its end on the line.
    if (marker.startsWith('~') || !line.slice(marker.length).includes('`')) fence = marker;
  }
  blocks.push(text.slice(start));
  return blocks;
}
