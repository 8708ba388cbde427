import hljs from 'highlight.js/lib/common';
import { createElement, type ReactNode } from 'react';

const ENTITIES: Record<string, string> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#x27;': "'",
};

/** Converts the highlighter's markup (spans, text, five entities) to nodes, so that text is never inserted as HTML. */
function toNodes(markup: string): ReactNode[] {
  const stack: { className: string; children: ReactNode[] }[] = [{ className: '', children: [] }];
  for (const [token, className] of markup.matchAll(/<span class="([^"]*)">|<\/span>|[^<]+/g)) {
    const top = stack.at(-1);
    if (className !== undefined) stack.push({ className, children: [] });
    else if (token === '</span>' && stack.length > 1) {
      stack.pop();
      const parent = stack.at(-1);
      parent?.children.push(
        createElement(
          'span',
          { key: parent.children.length, className: top?.className },
          ...(top?.children ?? []),
        ),
      );
    } else
      top?.children.push(token.replace(/&(?:amp|lt|gt|quot|#x27);/g, (entity) => ENTITIES[entity] ?? entity));
  }
  return stack[0]?.children ?? [];
}

/** Highlighted blocks, kept because a message may disappear from view and be rendered again. */
const coloured = new Map<string, ReactNode>();
const COLOURED_MAX = 200;

/**
 * Code with more characters isn't highlighted, because the highlighter takes quadratic time or worse. A long
 * cryptographic key or an embedded picture in the code has blocked the page for minutes.
 */
const LONGEST = 25_000;
const ENDLESS_LINE = /.{1000}/;

/** Returns highlighted code. Code in an unknown language, or code that would take too long, is returned as it is. */
export function highlight(language: string, code: string): ReactNode {
  if (!hljs.getLanguage(language) || code.length > LONGEST || ENDLESS_LINE.test(code)) return code;
  const key = `${language}\0${code}`;
  let nodes = coloured.get(key);
  if (!nodes) {
    nodes = toNodes(hljs.highlight(code, { language, ignoreIllegals: true }).value);
    if (coloured.size >= COLOURED_MAX) coloured.clear();
    coloured.set(key, nodes);
  }
  return nodes;
}
