import type { ElementContent, Nodes as HastNodes, Text } from 'hast';
import { toJsxRuntime } from 'hast-util-to-jsx-runtime';
import type { FootnoteReference, Link } from 'mdast';
import { defaultHandlers, type Handlers, toHast } from 'mdast-util-to-hast';
import { createElement, Fragment, type ReactElement } from 'react';
import { jsx, jsxs } from 'react/jsx-runtime';
import { translate } from '@/lib/texts/translate';
import { type EnrichOptions, enrichText } from './enrich';
import { markdownComponents } from './markdown-components';
import { isSource, type MarkSpan } from './nodes';
import { asWritten, parseMarkdown, splitBlocks } from './parse';

const GAPLESS = new Set(['ul', 'ol', 'li', 'blockquote', 'table', 'thead', 'tbody', 'tr']);

const ENDLESS = /((?:\p{Script=Latin}|\p{Script=Cyrillic}|\p{Script=Greek}|\p{Nd}){100})(?!\p{M})/u;

/** Gives endless words places to break: without any, the browser shapes what is left of them for every line. */
function breakEndless({ value }: Text): ElementContent[] {
  return value
    .split(ENDLESS)
    .filter(Boolean)
    .flatMap((part, i): ElementContent[] => {
      const text = { type: 'text' as const, value: part };
      return i > 0 ? [{ type: 'element', tagName: 'wbr', properties: {}, children: [] }, text] : [text];
    });
}

/** Without the line feeds between blocks, which show nothing and are thousands in a long list; with places to break. */
function prepare(node: HastNodes): void {
  if (!('children' in node)) return;
  if (node.type === 'root' || (node.type === 'element' && GAPLESS.has(node.tagName))) {
    node.children = node.children.filter((child) => child.type !== 'text' || child.value !== '\n') as never;
  }
  node.children.forEach(prepare);
  if (node.children.some((child) => child.type === 'text' && child.value.length > 100)) {
    node.children = (node.children as ElementContent[]).flatMap((child) =>
      child.type === 'text' ? breakEndless(child) : child,
    );
  }
}

const lineBreak = (): ElementContent => ({ type: 'element', tagName: 'br', properties: {}, children: [] });

const handlers: Handlers = {
  markSpan: (state, node: MarkSpan) => ({
    type: 'element',
    tagName: 'span',
    properties: { [node.mark]: node.value },
    children: state.all(node),
  }),
  link: (state, node: Link) => ({
    type: 'element',
    tagName: 'a',
    properties: { href: node.url, ...(isSource(node) ? { dataSource: '' } : {}) },
    children: state.all(node),
  }),
  // In another program, "1.200" with a small 1 behind it would be another price.
  footnoteReference: (state, node: FootnoteReference) => {
    const mark = defaultHandlers.footnoteReference(state, node);
    const sign = (value: string) => ({ type: 'text' as const, value });
    return { ...mark, children: [sign('['), ...mark.children, sign(']')] };
  },
  break: lineBreak,
  lineFeed: lineBreak,
  code: (_state, node: { lang?: string | null; value: string }) => ({
    type: 'element',
    tagName: 'pre',
    properties: node.lang ? { className: [`language-${node.lang}`] } : {},
    children: [{ type: 'text', value: node.value }],
  }),
};

/** Links within a text don't open, so the arrow back from a footnote would be a dead sign. */
const noWayBack = () => [];

const SEEN_WITHOUT_TEXT = new Set(['hr', 'img', 'input']);

function isSeen(node: HastNodes): boolean {
  if (node.type === 'text') return node.value.trim() !== '';
  if (node.type === 'element' && SEEN_WITHOUT_TEXT.has(node.tagName)) return true;
  return 'children' in node && node.children.some(isSeen);
}

function draw(text: string, options: EnrichOptions): ReactElement {
  const tree = parseMarkdown(text, options.doc);
  enrichText(tree, options);
  const drawnPage = toHast(tree, {
    handlers,
    footnoteLabel: translate('md.footnotes'),
    footnoteLabelProperties: { className: ['bw-sr'] },
    footnoteBackContent: noWayBack,
  });
  // Marks without words, such as a lone "#", would leave nothing to see.
  const page = isSeen(drawnPage) ? drawnPage : toHast(asWritten(text));
  prepare(page);
  return toJsxRuntime(page, {
    Fragment,
    jsx,
    jsxs,
    components: markdownComponents,
    ignoreInvalidStyle: true,
    // The kit's rules for cells go by the attribute.
    tableCellAlignToStyle: false,
  });
}

/**
 * Drawn elements by options and text. They hold no state of a view, so every view of a text shares them and
 * React skips what it has drawn before. Texts are dropped oldest first once they fill the room.
 */
const drawn = new Map<string, ReactElement>();
const ROOM = 3_000_000;
let filled = 0;

function cached(key: string, make: () => ReactElement): ReactElement {
  let element = drawn.get(key);
  if (element) drawn.delete(key);
  else {
    element = make();
    filled += key.length;
  }
  drawn.set(key, element);
  for (const old of drawn.keys()) {
    if (filled <= ROOM || old === key) break;
    drawn.delete(old);
    filled -= old.length;
  }
  return element;
}

/** Longer texts are remembered by their blocks alone, or each state of a growing answer would take room. */
const WHOLE_MAX = 600;

/** `sign` stands for the options, which are asked for only when something must be drawn anew. */
export function markdownElements(text: string, sign: string, options: () => EnrichOptions): ReactElement {
  const block = (part: string) => cached(`${sign}\0${part}`, () => draw(part, options()));
  const whole = () => {
    const parts = splitBlocks(text);
    return parts.length === 1 ? draw(text, options()) : createElement(Fragment, null, ...parts.map(block));
  };
  if (text.length <= WHOLE_MAX) return cached(`${sign}\0${text}`, whole);
  return createElement(Fragment, null, ...splitBlocks(text).map(block));
}
