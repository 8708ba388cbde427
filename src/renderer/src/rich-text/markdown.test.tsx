// @vitest-environment happy-dom

import { cleanup, fireEvent, render } from '@testing-library/react';
import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmFromMarkdown } from 'mdast-util-gfm';
import { toHast } from 'mdast-util-to-hast';
import { gfm } from 'micromark-extension-gfm';
import { afterEach, expect, test, vi } from 'vitest';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import type { Human } from '@/lib/records/people';
import { setState } from '@/store/state';
import { typedSigns } from './chat-syntax';
import { Markdown, type MarkdownProps } from './markdown';
import { parseMarkdown, splitBlocks } from './parse';
import { quickParse } from './quick-parse';
import { SAMPLES } from './testing/samples';
import { LINES } from './testing/written-lines';

// Vitest moves this call above the imports, so the components already get the replacement when
// they load, and a click on a channel opens nothing.
vi.mock('@/store/conversations/channels', () => ({ openChannel: vi.fn() }));

const scout = { id: 'a1', slug: 'scout-bot', name: 'Scout' } as Agent;
const mira = { user_id: 'u1', name: 'Mira', handle: 'mira' } as Human;
const channel = (id: string, name: string, kind = 'channel') => ({ id, name, kind }) as Channel;
// `team-b` is also the beginning of `team-büro`, so a search that stops at the shorter name would
// fail. `jonas` is a direct conversation, and `#jonas` must stay text.
setState({ channels: [channel('c1', 'team-büro'), channel('c2', 'team-b'), channel('d1', 'jonas', 'dm')] });

const agentsBySlug = new Map([['scout-bot', scout]]);
const humansByHandle = new Map([['mira', mira]]);

// Some tests draw several views into the same page, so all of them are removed before the next
// test.
afterEach(cleanup);

/**
 * The given props come last and so replace the defaults. The result is the outermost element of
 * the view, not the container around it.
 */
function draw(text: string, props: Partial<MarkdownProps> = {}): HTMLElement {
  const view = render(
    <Markdown text={text} agentsBySlug={agentsBySlug} humansByHandle={humansByHandle} {...props} />,
  );
  return view.container.firstElementChild as HTMLElement;
}

// The third column joins the texts of all matching elements with `|`, and is empty where nothing
// may match. A host in brackets is added when the words of a link name another host. Words with
// direction marks always get it, because their visible order can differ from the written one.
test.each<[string, string, string]>([
  ['Hi @Scout-Bot.', 'button.rt-mention', '@scout-bot'],
  ['@scout-bot- mail@scout-bot @scout', 'button.rt-mention', ''],
  ['an @MIRA', '.rt-human', '@mira'],
  ['siehe #Team-Büro und a#team-b', '.rt-channel', '#Team-Büro'],
  ['#team-b, &#team-b /#team-b #jonas', '.rt-channel', '#team-b'],
  ['a ~b~ ~~c~~', 'del', 'c'],
  ['visit www.example.com now', 'a[href="https://www.example.com"]', 'www.example.com'],
  ['[x](ftp://files.example.org/a) [y](javascript:alert(1))', 'a', ''],
  ['**@scout-bot** `@scout-bot` [@scout-bot](https://example.com)', 'button.rt-mention', '@scout-bot'],
  ['Sources (https://a.example.org, https://b.example.org).', 'a.md-src', 'a.example.org|b.example.org'],
  ['see ([**Report**](https://a.example.org))', 'a.md-src', 'Report'],
  ['bare (a.example.org, b.example.org)', 'a.md-src', ''],
  ['[www.bank.example.com](https://evil.org/x)', 'a', 'www.bank.example.com (evil.org)'],
  [
    '[**https://bank\u200b.com** ansehen](https://evil.org)',
    'a',
    'https://bank\u200b.com ansehen (evil.org)',
  ],
  ['[me@bank.com](https://evil.org)', 'a', 'me@bank.com (evil.org)'],
  ['[\u202Emoc.knab](https://evil.org)', 'a bdi', ' (evil.org)'],
  ['[\u2067com.\u2066bank](https://evil.org)', 'a bdi', ' (evil.org)'],
  ['[„bank.com“](https://evil.org)', 'a', '„bank.com“ (evil.org)'],
  ['https://bank.com@evil.org/login', 'a', 'https://bank.com@evil.org/login (evil.org)'],
  ['see ([bank.com login](https://evil.org))', 'a.md-src', 'evil.org'],
  ['[www.evil.org/a](https://evil.org/b) [Die Bank](https://evil.org)', 'a', 'www.evil.org/a|Die Bank'],
  ['![Plan](https://example.com/p.png) <img src=x onerror=y>', 'a.rt-link', 'Plan'],
  [
    '[![Plan](a.png)](https://example.com) [![](https://example.com/b.png)](https://example.com)',
    'a',
    'Plan|example.com/b.png',
  ],
])('in %j, the elements that match %s have the text %j', (text, selector, found) => {
  const root = draw(text);
  expect([...root.querySelectorAll(selector)].map((element) => element.textContent).join('|')).toBe(found);
  // This holds for every row, because neither images nor raw HTML in a text may become real
  // elements.
  expect(root.querySelector('img, script')).toBeNull();
});

test('text stays complete and readable around links, HTML, footnotes and line breaks', () => {
  // The brackets and the comma around the sources disappear, so the two hosts follow each other
  // directly. The full stop belongs to the sentence and stays.
  expect(draw('Sources (https://a.example.org, https://b.example.org).').textContent).toBe(
    'Sources a.example.orgb.example.org.',
  );
  expect(draw('Raw <b>x</b>').textContent).toBe('Raw <b>x</b>');
  expect(draw('a[^1]\n\n[^1]: b').querySelector('li')?.textContent?.trim()).toBe('b');
  // A lone `#` is an empty heading in Markdown, so its sign would be lost if it weren't shown as
  // written.
  expect(draw('a\n#\nb').textContent).toBe('a#b');
  // A single line break is kept in a message, but in a document it only continues the paragraph.
  expect(draw('eins\nzwei').querySelectorAll('br')).toHaveLength(1);
  expect(draw('eins\nzwei', { doc: true }).querySelectorAll('br')).toHaveLength(0);
  const relative = draw('[spec](./spec.md)', { doc: true });
  expect(relative.querySelector('.md-rel')?.textContent).toBe('spec');
  expect(relative.querySelector('a')).toBeNull();
});

test('a click calls the handler of its own view, although views share their elements', () => {
  const [first, second] = [vi.fn(), vi.fn()];
  const text = 'https://example.com/a and @scout-bot';
  const one = draw(text, { onLink: first });
  // This view is drawn second and has its own onLink. If the shared elements held a handler
  // themselves, the click in the first view could reach this one.
  const two = draw(text, { onLink: vi.fn(), onMention: second });
  fireEvent.click(one.querySelector('a') as Element);
  fireEvent.click(two.querySelector('button') as Element);
  expect(first).toHaveBeenCalledWith('https://example.com/a');
  expect(second).toHaveBeenCalledWith(scout);
});

test('hidden details become chips, but not within a longer word', () => {
  const terms = [{ original: 'Mira Vogel', placeholder: '[PER_1]', type: 'PER' }];
  const root = draw('Mira Vogel kommt.\nFrag **Mira Vogel**, nicht Mira Vogels Bruder.', {
    pseudo: { terms },
  });
  // Two chips for three occurrences: `Mira Vogels` only begins with the name.
  expect([...root.querySelectorAll('.bw-pseudo')].map((chip) => chip.textContent)).toEqual([
    'Mira Vogel',
    'Mira Vogel',
  ]);
});

/**
 * Texts that quickParse must handle itself, which the end of its test checks.
 */
const simple = [
  'Nur Text',
  'Zwei\nZeilen: „so“ — und 100 % (fast)',
  'Preis: 3 #team @mira! mailto:x',
  '**Fett** und `code *`, dann\n`mehr` **a b**c',
  '## Titel mit **Wort**',
  '- eins\n- **zwei**\n- drei',
  'Mit *Betonung*, ~~ohne~~ und [hier](https://example.com/a?b=1)',
  '- [x] eins\n- [ ] zwei',
  '7. eins\n8. zwei',
  '```ts\na\n\n  b\n```',
  '```\n```',
  '| a | **b** |\n|:--|--:|\n| 1. | |\n| x |',
  'Siehe https://example.com/a_b?c=1, (https://a.example.org).',
  '> Zitat mit **Wort**\n> und mehr',
  '- eins\n\n- zwei',
  '- eins\n  1. innen\n     - tief\n  2. mehr\n- zwei',
];
/**
 * Texts that resemble simple ones but follow special rules: two spaces before a line break force a
 * break, `---` below a line makes it a heading, and a table whose rows of marks and titles differ
 * in length is no table. Only the resulting tree is checked here, not whether quickParse accepts
 * the text.
 */
const doubtful = [
  'a\n\nb',
  'Kund*in a* *b c*d *e*f',
  '1. x\ny',
  'a  \nb',
  'x\n===',
  'x\n---',
  'an m@example.com',
  'a &amp; b',
  'www.example.com',
  'http://x.de',
  'a \\* b',
  '\u00a0x',
  '**a **b** c',
  '***a***',
  '** a**',
  '``a`b``',
  '` a `',
  '- [ ]  a',
  '*a **b***',
  '![a](https://x.de)',
  '- - a',
  '-  a',
  '# a #',
  '| a |\n|---|---|',
  '```a`b\n```',
  'https://example.com/(a)',
  'https://example.com/a&amp;',
  'https://a_b.example.com xhttps://example.com',
  'https://example.com/a,b https://example.com/a*b*',
  '> a\nb',
  '> - a',
  '- a\n  2. b',
  '- a\n  - b\n\n- c',
  '1. a\n  - b',
  '```\na\n  ```\n```',
  '`\0`',
  '# `a\rb`',
  '> a\u2028> b',
  '| a |\n|---|\n| \u00a0b |',
];
/**
 * The full parser with these options is the reference for all comparisons of trees below. With
 * `singleTilde` off, `~b~` stays text and only `~~c~~` is struck out.
 */
const options = {
  extensions: [gfm({ singleTilde: false }), typedSigns],
  mdastExtensions: [gfmFromMarkdown()],
};
/**
 * Compares what would be rendered. Positions are left out, because a block that is parsed alone
 * counts them from its own start.
 */
const html = (tree: ReturnType<typeof fromMarkdown>) =>
  JSON.stringify(toHast(tree), (key, value) => (key === 'position' ? undefined : value));

test('the quick parser returns the same tree as the full parser', () => {
  const typed = LINES.flatMap(([lines]) => [lines, ...lines.split('\n')]);
  // Each text is also tried with a space and a line break at its end.
  for (const text of [...simple, ...doubtful, ...SAMPLES, ...typed].flatMap((one) => [one, `${one} \n`])) {
    expect(html(parseMarkdown(text, true)), text).toBe(html(fromMarkdown(text, options)));
  }
  // Equal trees alone don't show that quickParse did the work, so it must also return a result for
  // each simple text.
  expect(simple.filter((text) => !quickParse(text))).toEqual([]);
});

test('parsing block by block returns the same tree as for the whole text, at every length of a growing answer', () => {
  // Blank lines within a fence must not split it. The samples have a longer fence around a shorter
  // one, a line that only resembles a fence because of its second backtick, a fence within a list
  // item, and one that never closes.
  const fences = 'a\n\n````\n```\n\nb\n````\n\n```not`a\n\nc\n\n- ```\n  x\n\n  y\n  ```\n\nd\n\n~~~\n\nopen';
  // The definition stands two paragraphs after its use, so blocks that are parsed separately would
  // lose the link.
  const references = '[a]\n\nb\n\n[a]: https://example.com';
  const whole = [...SAMPLES, fences, references].join('\n\n');
  for (const text of [...SAMPLES, fences, references, whole]) {
    // The short texts grow by three characters (1, 4, 7 and so on), which also cuts through marks
    // and fences. The joined text grows by 101, because each step parses everything twice.
    for (let end = 1; end <= text.length; end += text === whole ? 101 : 3) {
      const part = text.slice(0, end);
      const blocks = splitBlocks(part).flatMap((block) => fromMarkdown(block, options).children);
      expect(html({ type: 'root', children: blocks }), part).toBe(html(fromMarkdown(part, options)));
    }
  }
  // A splitBlocks that returned the whole text as one block would pass all comparisons above.
  expect(splitBlocks(SAMPLES.join('\n\n')).length).toBeGreaterThan(8);
});

// In the second case, a list that starts with 2 can't interrupt a paragraph, so the fence isn't
// part of an item and runs on to include `c`. In the sixth, a no-break space after the closing
// marks keeps the fence open.
test.each([
  ['an item after indented code', '    a\n\n0. b'],
  ['a fence after a number that begins no list', 'a\n2. b\n   ```\n\nc'],
  ['such a fence after indented code', '    a\n\n2. b\n   ```\n\nc'],
  ['a fence below an indented item', '- a\n 1.\n  ```\n\nb'],
  ['a line that only looks blank', 'a\n\n\u00a0\nb'],
  ['a fence that only looks closed', '```\n```\u00a0\n\na'],
  ['a fence within an item, before another list', '- ```\n\n1. a'],
  ['a byte order mark', '\uFEFF```\n\na'],
])('splitting into blocks doesn’t change the tree for %s', (_what, text) => {
  const blocks = splitBlocks(text).flatMap((block) => fromMarkdown(block, options).children);
  expect(html({ type: 'root', children: blocks })).toBe(html(fromMarkdown(text, options)));
});

test.each([
  ['emphasis that would take the parser minutes', `${'*'.repeat(20_000)}a${'*'.repeat(20_000)}`],
  ['thousands of nested lists', `${'- '.repeat(5_000)}a`],
  ['thousands of nested numbers', `${'1. '.repeat(10_000)}a`],
  ['thousands of nested numbers in a footnote', `[^a]: ${'1. '.repeat(10_000)}[^a]`],
  ['thousands of nested quotes', `${'>'.repeat(5_000)}a`],
])('a text with %s is shown as written within seconds', (_what, text) => {
  const start = process.cpuUsage();
  expect(draw(text).textContent).toBe(text);
  // The limit is ten seconds of CPU time, since the microseconds are divided by 1000.
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(10_000);
});

// Markdown turns each of these into an element without text or into nothing, which would leave an
// empty message.
test.each(['# ', '- ', '>', '[a]: https://example.com'])(
  '%j consists only of marks and is shown as written',
  (text) => {
    expect(draw(text).textContent?.trim()).toBe(text.trim());
  },
);
