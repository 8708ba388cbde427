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

const LONG_WORD = /((?:\p{Script=Latin}|\p{Script=Cyrillic}|\p{Script=Greek}|\p{Nd}){100})(?!\p{M})/u;

/** Adds places where very long words may break. Without them, the browser shapes the rest of a word for every line. */
function breakLongWords({ value }: Text): ElementContent[] {
  return value
    .split(LONG_WORD)
    .filter(Boolean)
    .flatMap((part, i): ElementContent[] => {
      const text = { type: 'text' as const, value: part };
      return i > 0 ? [{ type: 'element', tagName: 'wbr', properties: {}, children: [] }, text] : [text];
    });
}

/** Removes the invisible line feeds between blocks, of which a long list has thousands, and lets long words break. */
function prepare(node: HastNodes): void {
  if (!('children' in node)) return;
  if (node.type === 'root' || (node.type === 'element' && GAPLESS.has(node.tagName))) {
    node.children = node.children.filter((child) => child.type !== 'text' || child.value !== '\n') as never;
  }
  node.children.forEach(prepare);
  if (node.children.some((child) => child.type === 'text' && child.value.length > 100)) {
    node.children = (node.children as ElementContent[]).flatMap((child) =>
      child.type === 'text' ? breakLongWords(child) : child,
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
  // The number of a footnote gets brackets: copied without them, "1.200" with footnote 1 would become another price.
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

/** Omits the arrow that leads back from a footnote, because links within a text don't work. */
const noBackLink = () => [];

const SEEN_WITHOUT_TEXT = new Set(['hr', 'img', 'input']);

function isSeen(node: HastNodes): boolean {
  if (node.type === 'text') return node.value.trim() !== '';
  if (node.type === 'element' && SEEN_WITHOUT_TEXT.has(node.tagName)) return true;
  return 'children' in node && node.children.some(isSeen);
}

function renderText(text: string, options: EnrichOptions): ReactElement {
  const tree = parseMarkdown(text, options.doc);
  enrichText(tree, options);
  const converted = toHast(tree, {
    handlers,
    footnoteLabel: translate('md.footnotes'),
    footnoteLabelProperties: { className: ['bw-sr'] },
    footnoteBackContent: noBackLink,
  });
  // A text that consists only of marks, such as a single "#", would be invisible, so it is shown as written.
  const page = isSeen(converted) ? converted : toHast(asWritten(text));
  prepare(page);
  return toJsxRuntime(page, {
    Fragment,
    jsx,
    jsxs,
    components: markdownComponents,
    ignoreInvalidStyle: true,
    // The UI kit's styles for cells depend on the `align` attribute.
    tableCellAlignToStyle: false,
  });
}

/**
 * Rendered elements by options and text. They have no state of a view, so all views of a text share them, and React
 * skips those that it has already rendered. If the cache is full, the least recently used texts are dropped.
 */
const elements = new Map<string, ReactElement>();
const ROOM = 3_000_000;
let filled = 0;

function cached(key: string, make: () => ReactElement): ReactElement {
  let element = elements.get(key);
  if (element) elements.delete(key);
  else {
    element = make();
    filled += key.length;
  }
  elements.set(key, element);
  for (const old of elements.keys()) {
    if (filled <= ROOM || old === key) break;
    elements.delete(old);
    filled -= old.length;
  }
  return element;
}

/** Texts with more characters are cached by block, or else the cache would keep every state of a growing answer. */
const WHOLE_MAX = 600;

/** Returns a text's elements, if possible from the cache, where `sign` identifies the options. */
export function markdownElements(text: string, sign: string, options: () => EnrichOptions): ReactElement {
  const block = (part: string) => cached(`${sign}\0${part}`, () => renderText(part, options()));
  const whole = () => {
    const parts = splitBlocks(text);
    return parts.length === 1
      ? renderText(text, options())
      : createElement(Fragment, null, ...parts.map(block));
  };
  if (text.length <= WHOLE_MAX) return cached(`${sign}\0${text}`, whole);
  return createElement(Fragment, null, ...splitBlocks(text).map(block));
}
