const BLOCKED_TAGS = new Set([
  'script',
  'foreignobject',
  'iframe',
  'object',
  'embed',
  'audio',
  'video',
  'animate',
  'set',
]);

const OUTSIDE_URL = /url\(\s*['"]?(?!\s*['"]?#)/;

function isUnsafe({ name, value }: Attr): boolean {
  const key = name.toLowerCase();
  const text = value.trim().toLowerCase();
  if (key.startsWith('on')) return true;
  if (key === 'href' || key === 'xlink:href') return !text.startsWith('#') && !text.startsWith('data:image/');
  return key === 'style' && OUTSIDE_URL.test(text);
}

function clean(element: Element): void {
  for (const child of [...element.children]) {
    if (BLOCKED_TAGS.has(child.localName.toLowerCase())) child.remove();
    else clean(child);
  }
  for (const attribute of [...element.attributes])
    if (isUnsafe(attribute)) element.removeAttributeNode(attribute);
}

/** Removes scripts and external references from an SVG. Returns null if the text isn't an SVG. */
export function sanitizeSvg(text: string): string | null {
  if (typeof DOMParser === 'undefined') return null;
  const parsed = new DOMParser().parseFromString(text, 'image/svg+xml');
  const root = parsed.documentElement;
  if (root?.localName.toLowerCase() !== 'svg' || parsed.querySelector('parsererror')) return null;
  clean(root);
  if (!root.getAttribute('xmlns')) root.setAttribute('xmlns', 'http://www.w3.org/2000/svg');
  const [width, height] = ['width', 'height'].map((name) => Number.parseFloat(root.getAttribute(name) ?? ''));
  // Without a `viewBox`, the picture would be cut off instead of scaled.
  if (!root.hasAttribute('viewBox') && width && height)
    root.setAttribute('viewBox', `0 0 ${width} ${height}`);
  return new XMLSerializer().serializeToString(root);
}

const INLINE_START = /^(<\?xml|<svg|<!--)/i;
const SVG_TAG = /<svg[\s>]/i;
const IMAGE_ADDRESS =
  /^(data:image\/((png|jpg|jpeg|gif|webp|x-icon|vnd\.microsoft\.icon);|svg\+xml)|https:\/\/)/i;

function sourceOf(icon: string): string | null {
  // A data URL is an image already, even if it contains the SVG as plain text.
  if (IMAGE_ADDRESS.test(icon)) return icon;
  if (!INLINE_START.test(icon) && !SVG_TAG.test(icon.slice(0, 400))) return null;
  const start = icon.search(SVG_TAG);
  const svg = start < 0 ? null : sanitizeSvg(icon.slice(start));
  return svg && `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
}

// Long lists repeat the same few icons, so each one is sanitised only once.
const sources = new Map<string, string | null>();

/** Returns the URL of an icon for an `<img>` element, in which an SVG can't access the page. */
export function iconSource(icon: string | null | undefined): string | null {
  const text = icon?.trim();
  if (!text) return null;
  let source = sources.get(text);
  if (source === undefined) {
    source = sourceOf(text);
    sources.set(text, source);
  }
  return source;
}

export function isEmojiIcon(icon: string | null | undefined): boolean {
  const text = icon?.trim() ?? '';
  return text.length >= 1 && text.length <= 8 && /\p{Extended_Pictographic}/u.test(text);
}
