import { toJsxRuntime } from 'hast-util-to-jsx-runtime';
import { type Handlers, toHast } from 'mdast-util-to-hast';
import { createElement, Fragment, type ReactElement } from 'react';
import { jsx, jsxs } from 'react/jsx-runtime';
import { type EnrichOptions, enrichText } from './enrich';
import { markdownComponents } from './markdown-components';
import { parseMarkdown, splitBlocks } from './parse';

const handlers: Handlers = {
  code: (_state, node: { lang?: string | null; value: string }) => ({
    type: 'element',
    tagName: 'pre',
    properties: node.lang ? { className: [`language-${node.lang}`] } : {},
    children: [{ type: 'text', value: node.value }],
  }),
};

function draw(text: string, options: EnrichOptions): ReactElement {
  const tree = parseMarkdown(text);
  enrichText(tree, options);
  return toJsxRuntime(toHast(tree, { handlers }), {
    Fragment,
    jsx,
    jsxs,
    components: markdownComponents,
    ignoreInvalidStyle: true,
  });
}

/**
 * Drawn elements by options and text. They hold no state of a view, so every view of a text shares them and
 * React skips what it has drawn before. Texts are dropped oldest first once they fill the room.
 */
const drawn = new Map<string, ReactElement>();
const ROOM = 3_000_000;
let filled = 0;

function cached(text: string, options: EnrichOptions, sign: string): ReactElement {
  const key = `${sign}\0${text}`;
  let element = drawn.get(key);
  if (element) drawn.delete(key);
  else {
    element = draw(text, options);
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

/** `sign` stands for the options: equal signs mean equal options. */
export function markdownElements(text: string, options: EnrichOptions, sign: string): ReactElement {
  const blocks = splitBlocks(text);
  if (blocks.length === 1) return cached(text, options, sign);
  return createElement(Fragment, null, ...blocks.map((block) => cached(block, options, sign)));
}
