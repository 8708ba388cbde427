/*
 * Checks how addresses are found in running text, normalised, displayed and opened. The first two
 * tables pair a written text with the expected addresses, and the later tests cover hosts, search
 * time and the call that opens a window. Only the last test replaces a global, which is restored
 * after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { detectLinks } from './detect-links';
import { httpUrlOrNull, linkHost, normalizeHref, openUrlExternally } from './links';

test.each<[string, string[]]>([
  ['see example.com.', ['https://example.com']],
  ['(https://a.example.org/x_(y))', ['https://a.example.org/x_(y)']],
  ['index.md setup.py report.pdf 1.5.de v2.io', []],
  [
    'www.report.pdf notes.md/readme example.app/path example.app/',
    ['https://www.report.pdf', 'https://notes.md/readme', 'https://example.app/path'],
  ],
  ['Example.com but example.com/Path', ['https://example.com/Path']],
  ['mail@example.com first.last@example.com example.com@x', []],
  ['path/to/file.io #example.com foo:bar.io -example.com x_www.example.com', []],
  ['http://localhost:3000 http://intranet/page', ['http://localhost:3000']],
  ['www.example.museum example.museum', ['https://www.example.museum']],
  ['müller-söhne.de shop.comédie.fr so\u0308hne.de', []],
  ['見てexample.com見て', ['https://example.com']],
  ['-example.com/,www.example.org www.example.net', ['https://www.example.net']],
  ['xhttp://a.b/(www.example.org', []],
  ['a..b.example.de 1.2.3 a.b-c.de,', ['https://a.b-c.de']],
])('%j contains the links %j', (text, hrefs) => {
  const links = detectLinks(text);
  expect(links.map((link) => link.href)).toEqual(hrefs);
  // The text of a link must stand in the source exactly at its index.
  for (const link of links) expect(text.startsWith(link.text, link.index)).toBe(true);
});

// A digit after the colon marks a port, not a scheme, so `example.com:81/x` passes.
// `localhost:3000` gets equally far but has no dot, so it isn't a bare host.
test.each<[string, string | null]>([
  ['javascript:alert(1)', null],
  ['ftp://x.example.org', null],
  ['tel:123', null],
  ['#top', null],
  ['./a.md', null],
  ['a b.com', null],
  ['localhost:3000', null],
  ['example.com:81/x', 'https://example.com:81/x'],
  ['//cdn.example.com/a', 'https://cdn.example.com/a'],
  ['<https://example.com>', 'https://example.com'],
  ['mira@example.com', 'mailto:mira@example.com'],
])('the address %s is normalised to %s', (written, href) => {
  expect(normalizeHref(written)).toBe(href);
});

test('a host is shown without "www.", and httpUrlOrNull accepts only web addresses', () => {
  expect(['https://www.example.com/a', 'mailto:m@example.com', 'not a url'].map(linkHost)).toEqual([
    'example.com',
    'm@example.com',
    'not a url',
  ]);
  // The result is the parsed URL's `href`, which adds the final slash.
  expect(['ftp://x', '', 'https://example.com'].map(httpUrlOrNull)).toEqual([
    null,
    null,
    'https://example.com/',
  ]);
});

test('very long runs of host characters are searched quickly', () => {
  // CPU time of this process, because the elapsed time would also depend on other processes.
  const start = process.cpuUsage();
  for (const text of ['a', 'a.', 'a-', '1.', 'a.b-', '-a.'].map((part) => part.repeat(60_000)))
    detectLinks(text);
  // cpuUsage counts microseconds, so the limit is 2.5 seconds for all six texts together.
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(2500);
});

afterEach(() => vi.unstubAllGlobals());

test('without a bridge only web and mail addresses are opened', () => {
  const open = vi.fn();
  vi.stubGlobal('window', { open });
  for (const address of ['javascript:alert(1)', 'file:///etc/passwd', 'https://example.com']) {
    openUrlExternally(address);
  }
  expect(open.mock.calls).toEqual([['https://example.com', '_blank', 'noopener,noreferrer']]);
});
