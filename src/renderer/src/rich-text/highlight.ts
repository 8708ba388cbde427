import hljs from 'highlight.js/lib/common';
import { createElement, type ReactNode } from 'react';

const ENTITIES: Record<string, string> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#x27;': "'",
};

/** Reads the highlighter's own markup (spans, text, five entities), so that no text is ever set as HTML. */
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

/** Blocks come and go with their messages; each is coloured once. */
const coloured = new Map<string, ReactNode>();
const COLOURED_MAX = 200;

/**
 * The highlighter's time grows with the square of what it has to read, or worse, and nothing else happens meanwhile:
 * a long key or picture written into the code held up the page for minutes.
 */
const LONGEST = 25_000;
const ENDLESS_LINE = /.{1000}/;

/** Code in a language that it doesn't know, and code that would take it too long, comes back plain. */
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
