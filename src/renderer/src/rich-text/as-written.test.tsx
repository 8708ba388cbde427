// @vitest-environment happy-dom

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { render } from '@testing-library/react';
import { clipboardContentOf } from 'bolm-ui/clipboard/clipboard-content';
import { itemNumbers } from 'bolm-ui/clipboard/plain-text';
import { beforeAll, expect, test } from 'vitest';
import { Markdown } from './markdown';
import { LINES } from './testing/written-lines';

const MARKS = /^(?:A|CODE|DEL|EM|STRONG)$/;

/**
 * Writes a rendered tree as compact text, from the innermost nodes outwards. Marks stay visible as
 * tags without attributes, a cell ends in "|", and a block or line break ends in a line feed.
 * Other elements give their `data-written` value if they have one, else their content.
 */
function seen(node: Node): string {
  if (!(node instanceof HTMLElement)) return node.textContent ?? '';
  const inner = [...node.childNodes].map(seen).join('');
  const { tagName, parentElement: list, dataset } = node;
  if (MARKS.test(tagName)) return `<${tagName.toLowerCase()}>${inner}</${tagName.toLowerCase()}>`;
  if (/^(?:TD|TH)$/.test(tagName)) return `${inner}|`;
  if (tagName !== 'LI')
    return /^(?:BR|H\d|P|PRE|TR)$/.test(tagName) ? `${inner}\n` : (dataset.written ?? inner);
  // The position counts among the list's element children, so it fits the array from
  // `itemNumbers`. An item outside an `ol` gets `false` here and therefore a bullet.
  const number = list instanceof HTMLOListElement && itemNumbers(list)[[...list.children].indexOf(node)];
  return `${number ? `${number}.` : '•'} ${inner}\n`;
}

/** Ignores how many line feeds separate the blocks, because that depends on the styles. */
const close = (text: string) => text.replace(/\n+/g, '\n').replace(/\n$/, '');

// The copied text depends on the styles of the elements.
beforeAll(() => {
  const looks = document.createElement('style');
  const files = ['markdown.css', '../../../../packages/bolm-ui/src/styles/base.css'];
  const rules = files.map((file) => readFileSync(join(import.meta.dirname, file)));
  looks.textContent = `${rules.join('\n')} span, sup { display: inline }`;
  document.head.append(looks);
});

// An entry may leave out its later values: `shown` defaults to the written text, and `copied` to
// `shown` without its tags, so "<em>a</em>" is expected to be copied as "a". Only the defaults
// pass through `close`, so listed values need single line feeds and none at the end.
test.each(LINES)(
  '%j is shown and copied as listed',
  (written, shown = close(written), copied = shown.replace(/<\/?[a-z]+>/g, '')) => {
    const { container } = render(<Markdown text={written} agentsBySlug={new Map()} />);
    const view = container.firstElementChild!;
    expect([close(seen(view)), close(clipboardContentOf(view).text)]).toEqual([shown, copied]);
  },
);
