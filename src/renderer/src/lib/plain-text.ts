/**
 * The order matters: code blocks go first, so marks inside them vanish with them; images go before links,
 * so an image's alternative text isn't read as a link. None may look far ahead from every place, which takes
 * quadratic time.
 */
const STEPS: [pattern: RegExp, replacement: string][] = [
  [/```[\s\S]*?(?:```|$)/g, ' [Code] '],
  [/~~~[\s\S]*?(?:~~~|$)/g, ' [Code] '],
  // Images and links
  [/!\[([^[\]]*)\]\([^)]*\)/g, '$1'],
  [/\[([^[\]]+)\]\((?:[^()\s]|\([^()]*\))*\)/g, '$1'],
  // Tables
  [/^[^\S\n]*(?:\|[^\S\n]*)?:?-{2,}:?[^\S\n]*(?:\|[^\S\n]*:?-{2,}:?[^\S\n]*)*(?:\|[^\S\n]*)?$/gm, ' '],
  [/\|/g, ' '],
  // Headings, quotes, lists, rules
  [/^[^\S\n]{0,3}#{1,6}\s+/gm, ''],
  [/^[^\S\n]*>+\s?/gm, ''],
  [/^[^\S\n]*(?:[-*+]|\d+[.)])\s+(?:\[[ xX]\]\s+)?/gm, ''],
  [/^[^\S\n]*(?:[-*_][^\S\n]*){3,}$/gm, ' '],
  // Inline marks; a mark between word characters, as in snake_case, is none
  [/`([^`]*)`/g, '$1'],
  [/(^|[^A-Za-z0-9_*])\*\*(?=\S)([\s\S]{0,999}?\S)\*\*(?![A-Za-z0-9_*])/g, '$1$2'],
  [/(^|[^A-Za-z0-9_])__(?=\S)([\s\S]{0,999}?\S)__(?![A-Za-z0-9_])/g, '$1$2'],
  [/(^|[^A-Za-z0-9_*])\*(?=\S)([^*\n]*?[^\s*])\*(?![A-Za-z0-9_*])/g, '$1$2'],
  [/(^|[^A-Za-z0-9_])_(?=\S)([^_\n]*?[^\s_])_(?![A-Za-z0-9_])/g, '$1$2'],
  [/~~(?=\S)([\s\S]{0,999}?\S)~~/g, '$1'],
  [/\s+/g, ' '],
];

/** Far more than is shown anywhere. What lies behind is not searched either: every message is converted for that. */
const LONGEST = 20_000;

/** One line of plain text, for notifications and result lines. */
export const markdownToPlainText = (markdown: string): string =>
  STEPS.reduce(
    (text, [pattern, replacement]) => text.replace(pattern, replacement),
    markdown.slice(0, LONGEST),
  ).trim();

/** Messages are replaced when they change, so each one is turned into plain text once. */
const known = new WeakMap<{ content: string }, string>();

export function plainTextOf(message: { content: string }): string {
  let text = known.get(message);
  if (text === undefined) {
    text = markdownToPlainText(message.content);
    known.set(message, text);
  }
  return text;
}
