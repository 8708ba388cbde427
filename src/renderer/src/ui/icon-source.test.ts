// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { iconSource, isEmojiIcon, sanitizeSvg } from './icon-source';

const SVG = 'xmlns="http://www.w3.org/2000/svg"';

it('removes scripts and external references from an SVG, and keeps the drawing', () => {
  const dirty = `<svg ${SVG} width="24px" height="12" onload="x()"><script>x()</script><g><a href="https://evil.example"><path d="M0 0"/></a></g><use href="#a"/><rect style="fill:url('#b')"/><rect style="fill:url( https://evil.example/x)"/><foreignObject><p/></foreignObject></svg>`;
  const clean = sanitizeSvg(dirty) ?? '';
  expect(clean).not.toMatch(/script|onload|evil|foreignobject/i);
  // References that start with `#` point into the drawing itself, so they survive.
  expect(clean).toContain('href="#a"');
  expect(clean).toContain('#b');
  expect(clean).toContain('M0 0');
  // The SVG has no `viewBox`, so one is made from its size: `24px` and `12` parse to 24 and 12.
  expect(clean).toContain('viewBox="0 0 24 12"');
  // The root element decides. An `<svg>` nested in another document isn't enough.
  expect(sanitizeSvg('<html><svg/></html>')).toBeNull();
});

it('returns only URLs that are safe for an image', () => {
  const encoded = `data:image/svg+xml,${encodeURIComponent('<svg/>')}`;
  const inTheClear = `data:image/svg+xml;utf8,<svg ${SVG}></svg>`;
  const source = (icon: string) => iconSource(icon);
  expect(source(encoded)).toBe(encoded);
  // A data URL comes back unchanged even with readable markup in it, because it is matched before
  // inline SVG is looked for.
  expect(source(inTheClear)).toBe(inTheClear);
  expect(source(' https://a.example/i.png ')).toBe('https://a.example/i.png');
  expect(source('data:image/png;base64,AA')).toBe('data:image/png;base64,AA');
  expect(source('http://a.example/i.png')).toBeNull();
  expect(source('data:text/html,<p>')).toBeNull();
  // Everything before the `<svg` tag is dropped, here the leading comment.
  expect(source(`<!-- logo --><svg ${SVG}/>`)).toMatch(/^data:image\/svg\+xml;charset=utf-8,%3Csvg/);
});

it('distinguishes an emoji from a word', () => {
  // Length counts UTF-16 units after trimming. Five foxes take 10, over the limit of 8.
  expect(['🦊', ' ❤️ ', 'plug', '🦊🦊🦊🦊🦊', ''].map(isEmojiIcon)).toEqual([true, true, false, false, false]);
});
