import { type PseudonymTerm, splitTerms } from 'bolm-ui/privacy/split-terms';
import type { Link, List, Nodes, Parent, PhrasingContent, Table, Text } from 'mdast';
import { detectLinks } from './detect-links';
import { LATIN, linkDisplay, normalizeHref, QUOTES, trimLinkTail } from './links';
import { hasChildren, markSpan, textNode } from './nodes';

export interface EnrichOptions {
  /** Lower-case names that an "@" may mention: `slugs` of agents, `humans`, and the person's own names in `me`. */
  slugs: ReadonlySet<string>;
  humans: ReadonlySet<string>;
  me: ReadonlySet<string>;
  /** Channel ids by lower-case name. */
  channels: ReadonlyMap<string, string>;
  terms: readonly PseudonymTerm[];
  /** A Markdown file rather than a chat text. */
  doc: boolean;
}

type Child = Parent['children'][number];

const SKIP_ENRICH_TYPES = new Set(['link', 'linkReference', 'inlineCode', 'code', 'html', 'definition']);
const BLOCK_CONTAINER_TYPES = new Set(['root', 'blockquote', 'listItem', 'footnoteDefinition']);

/** Matches "@name" and "#channel". The name of a channel may contain letters of any script. */
const MENTION_PATTERN = /(?<![a-z0-9_.@])@([a-z0-9][a-z0-9-]*)|(?<![a-z0-9_&#/])#([\p{L}0-9_-]+)/giu;

interface Piece {
  start: number;
  end: number;
  node: PhrasingContent;
}

function mentionPieces(text: string, options: EnrichOptions): Piece[] {
  if (!text.includes('@') && !text.includes('#')) return [];
  const pieces: Piece[] = [];
  for (const match of text.matchAll(MENTION_PATTERN)) {
    const [written, at, channel] = match;
    let node: PhrasingContent | null = null;
    const name = (at ?? channel ?? '').toLowerCase();
    if (channel) {
      const id = options.channels.get(name);
      if (id !== undefined) node = markSpan('data-channel', id, written);
    } else if (options.slugs.has(name)) node = markSpan('data-mention', name, written);
    else if (options.humans.has(name)) node = markSpan('data-human', name, written);
    else if (options.me.has(name)) node = markSpan('data-me', '', written);
    if (node) pieces.push({ start: match.index, end: match.index + written.length, node });
  }
  return pieces;
}

const linkPieces = (text: string): Piece[] =>
  detectLinks(text).map((link) => ({
    start: link.index,
    end: link.index + link.text.length,
    node: { type: 'link', url: link.href, children: [{ type: 'text', value: linkDisplay(link.text) }] },
  }));

function plainNodes(text: string, options: EnrichOptions): PhrasingContent[] {
  const withTerms = (part: string): PhrasingContent[] => {
    if (!part) return [];
    if (!options.terms.length) return [textNode(part)];
    return splitTerms(part, options.terms).map((piece) =>
      typeof piece === 'string'
        ? textNode(piece)
        : markSpan('data-pseudo', String(options.terms.indexOf(piece.term)), piece.text),
    );
  };
  if (options.doc || !text.includes('\n')) return withTerms(text);
  return text
    .split('\n')
    .flatMap((line, i): PhrasingContent[] => [
      ...(i > 0 ? [{ type: 'lineFeed' as const }] : []),
      ...withTerms(line),
    ]);
}

/** Returns the inline nodes for a run of plain text. */
function enrichTextRun(text: string, options: EnrichOptions): PhrasingContent[] {
  const pieces = mentionPieces(text, options);
  // The sort is stable, so a mention stays before a link with the same start.
  if (!options.doc) pieces.push(...linkPieces(text));
  pieces.sort((a, b) => a.start - b.start);
  const nodes: PhrasingContent[] = [];
  let end = 0;
  for (const piece of pieces) {
    if (piece.start < end) continue;
    nodes.push(...plainNodes(text.slice(end, piece.start), options), piece.node);
    end = piece.end;
  }
  nodes.push(...plainNodes(text.slice(end), options));
  return nodes;
}

/** Returns the text that replaces a picture, because pictures aren't loaded. */
const pictureWords = (child: Child): string | undefined => {
  if (child.type === 'image') return child.alt || linkDisplay(child.url);
  return child.type === 'imageReference' ? child.alt || child.identifier : undefined;
};

/** Replaces the pictures in a link with their text. Elsewhere they become links, but links can't be nested. */
function nameLinkedPictures(link: Parent): void {
  link.children = link.children.map((child) => {
    if (hasChildren(child)) nameLinkedPictures(child);
    const words = pictureWords(child);
    return words === undefined ? child : { type: 'text', value: words };
  });
}

/** Matches information after the language of a code fence: attributes, "showLineNumbers", "src/main.ts". */
const REMARK = /^(?:\{|[a-z_-]+=["'{\d]|[a-z]+[A-Z]\w*$|[\w./-]+\.\w+$)/;

/** Turns HTML into text and pictures into links, so that nothing is loaded or run. An empty heading becomes its "#". */
function defuse(child: Child, parent: Parent, doc: boolean): Child {
  // In a chat, people may begin the code on the line of its fence.
  if (child.type === 'code' && child.meta && !doc && !REMARK.test(child.meta))
    return { type: 'code', value: `${child.lang} ${child.meta}\n${child.value}` };
  if (child.type === 'html') {
    const text: Text = { type: 'text', value: child.value };
    return BLOCK_CONTAINER_TYPES.has(parent.type) ? { type: 'paragraph', children: [text] } : text;
  }
  const words = pictureWords(child);
  if (words !== undefined) {
    const text: Text = { type: 'text', value: words };
    return child.type === 'image'
      ? { type: 'link', url: child.url, title: child.title, children: [text] }
      : text;
  }
  // A "#" without a title means the character itself.
  if (child.type === 'heading' && child.children.length === 0)
    return { type: 'paragraph', children: [{ type: 'text', value: '#'.repeat(child.depth) }] };
  return child;
}

/** Makes a table as wide as its longest row, because a "|" within code splits a cell in two. */
function widen({ align, children }: Table): void {
  const columns = Math.max(...children.map((row) => row.children.length));
  while (align && align.length < columns) align.push(null);
}

/** Makes list items show the numbers that were typed. In a Markdown file, however, a repeated 1 is counted up. */
function keepNumbers({ children }: List, doc: boolean): void {
  let last: number | undefined;
  for (const item of children) {
    const number = item.data?.number;
    const counts = last === undefined || number === last + 1 || (doc && number === 1 && last === 1);
    if (!counts) item.data = { hProperties: { value: `${number}` } };
    last = number;
  }
}

const isSourceLink = (child: Child | undefined): child is Link =>
  child?.type === 'link' && !normalizeHref(child.url)?.startsWith('mailto:');

/** Turns "(link, link)" into source chips: marks the links, and removes the brackets and commas. */
function markSourceLinks(node: Parent): void {
  const { children } = node;
  for (let i = 0; i < children.length - 2; i++) {
    const opening = children[i];
    if (opening?.type !== 'text' || !/\(\s*$/.test(opening.value)) continue;
    const links: Link[] = [];
    const separators: Text[] = [];
    let at = i + 1;
    for (let link = children[at]; isSourceLink(link); link = children[at]) {
      links.push(link);
      const separator = children[at + 1];
      if (separator?.type !== 'text' || !/^\s*[,;]\s*$/.test(separator.value)) break;
      if (!isSourceLink(children[at + 2])) break;
      separators.push(separator);
      at += 2;
    }
    const closing = children[at + 1];
    if (!links.length || closing?.type !== 'text' || !/^\s*\)/.test(closing.value)) continue;
    for (const link of links) link.data = { source: true };
    for (const separator of separators) separator.value = '';
    const before = opening.value.trimEnd().slice(0, -1).trimEnd();
    opening.value = i || before ? `${before} ` : '';
    closing.value = closing.value.replace(/^\s*\)/, '');
    i = at;
  }
}

function raiseToHttps(link: Link): void {
  const [first] = link.children;
  if (/^http:\/\/www\./i.test(link.url) && first?.type === 'text' && first.value === link.url.slice(7)) {
    link.url = `https://${first.value}`;
  }
}

const ENDS_IN_LETTER = new RegExp(`[${LATIN}]$`, 'u');

/** Returns whether the parser has linked only the end of an email address: "rg@example.com" in "jörg@example.com". */
const isCutMail = ({ url, children: [words] }: Link, before: Child | undefined): boolean =>
  before?.type === 'text' &&
  ENDS_IN_LETTER.test(before.value) &&
  words?.type === 'text' &&
  url === `mailto:${words.value}`;

const QUOTE = new RegExp(`[${QUOTES}]`);

/** Ends a link before a quotation mark, as in „https://example.com“. Returns the text that was cut off. */
function cutAtQuote(link: Link): string {
  const [words] = link.children;
  if (words?.type !== 'text' || !link.url.endsWith(words.value)) return '';
  const end = words.value.search(QUOTE);
  if (end < 0) return '';
  const address = trimLinkTail(words.value.slice(0, end));
  const rest = words.value.slice(address.length);
  link.url = link.url.slice(0, -rest.length);
  words.value = address;
  return rest;
}

/** Rewrites a newly parsed tree in place, in a single pass. */
export function enrichText(node: Nodes, options: EnrichOptions): void {
  if (!hasChildren(node) || SKIP_ENRICH_TYPES.has(node.type)) return;
  if (node.type === 'table') widen(node);
  if (node.type === 'list' && node.ordered) keepNumbers(node, options.doc);
  const parent: Parent = node;
  parent.children = parent.children.map((child) => defuse(child, parent, options.doc));
  markSourceLinks(parent);
  parent.children = parent.children.flatMap((child, i, all): Child[] => {
    if (child.type === 'text') return enrichTextRun(child.value, options);
    if (child.type === 'link') {
      if (isCutMail(child, all[i - 1])) return child.children;
      const rest = cutAtQuote(child);
      raiseToHttps(child);
      if (rest) return [child, ...enrichTextRun(rest, options)];
    }
    if (child.type === 'link' || child.type === 'linkReference') nameLinkedPictures(child);
    enrichText(child, options);
    return [child];
  });
}
