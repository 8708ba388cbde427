/*
 * Tests how whole documents and code are prepared for display: reading front matter, cutting long
 * texts and colouring code. Besides exact results, it sets a limit on computing time for input
 * with extremely long lines, and checks that colouring loses no characters.
 */
import { expect, test } from 'vitest';
import { clampMarkdown } from './clamp';
import { parseFrontmatter } from './front-matter';
import { highlight } from './highlight';

const rows = (count: number) => Array.from({ length: count }, (_, i) => `k${i}: v${i}`).join('\n');

// An empty block and one without a closing line are no front matter, so the body keeps the whole
// text. In the third case the nested list gives no row, which `more` reports.
test.each([
  ['---\ntitle: "A"\n---\nText', { rows: [['title', 'A']], more: false }, 'Text'],
  ['\uFEFF---\r\na: b\r\n...\r\nText', { rows: [['a', 'b']], more: false }, 'Text'],
  ['---\nlist:\n  - x\n# note\nurl: https://x.de\n---', { rows: [['url', 'https://x.de']], more: true }, ''],
  ['---\n---\nText', null, '---\n---\nText'],
  ['---\na: b', null, '---\na: b'],
])('front matter is read from %j', (text, frontmatter, body) => {
  expect(parseFrontmatter(text)).toEqual({ frontmatter, body });
});

test('only the first twelve rows of front matter are kept', () => {
  const { frontmatter } = parseFrontmatter(`---\n${rows(14)}\n---\n`);
  expect([frontmatter?.rows.length, frontmatter?.more]).toEqual([12, true]);
});

test('a long text is cut at a line near the limit and its open fence is closed', () => {
  expect(clampMarkdown('kurz', 4)).toEqual({ text: 'kurz', truncated: false });
  // The line feed at 95 lies above 80 % of the limit, so the cut is made there. In the next case
  // it is at 70, too far back, and the text is cut at exactly 100 characters.
  expect(clampMarkdown(`${'a'.repeat(95)}\n${'b'.repeat(50)}`, 100).text).toBe('a'.repeat(95));
  expect(clampMarkdown(`${'a'.repeat(70)}\n${'b'.repeat(50)}`, 100).text).toHaveLength(100);
  // The closing fence is added after the cut, so the result is 104 characters long, more than the
  // limit.
  expect(clampMarkdown(`\`\`\`ts\n${'x'.repeat(200)}`, 100).text.endsWith('x\n```')).toBe(true);
});

test('documents and code with extremely long lines are processed quickly', () => {
  const code = [`key=${'a'.repeat(60_000)}`, '[a]('.repeat(3000), 'a\n'.repeat(60_000)];
  const start = process.cpuUsage();
  parseFrontmatter(`---\na${' '.repeat(100_000)}x\n---\n`);
  for (const language of ['ts', 'markdown', 'csharp']) for (const text of code) highlight(language, text);
  // `cpuUsage` counts microseconds, so this allows one second of the process's own computing time,
  // which waiting doesn't increase.
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(1000);
});

test('highlighted code keeps every character', () => {
  const code = 'const a = "<b>" && `x\n`; // \'ok\'';
  // Collects the text of nested elements without rendering them. Each node must be an array, a
  // string or an element with `children`.
  const text = (node: unknown): string => {
    if (Array.isArray(node)) return node.map(text).join('');
    if (typeof node === 'string') return node;
    return text((node as { props: { children: unknown } }).props.children);
  };
  expect(text(highlight('ts', code))).toBe(code);
  expect(highlight('no-such-language', code)).toBe(code);
});
