/** How many characters of a message are converted. The search converts every message, and doesn't find later text. */
const MAX_LENGTH = 20_000;

/** Matches amounts such as "450,20 €", "$20" and "3 %". A "-" or "+" before them is their sign, not a bullet. */
const AMOUNT = String.raw`(?:\p{Sc}\p{Zs}?\d|\d[\d.,'’\p{Zs}–-]*(?:[%\p{Sc}]|EUR|Euro|Prozent|percent))`;
const ITEM = new RegExp(
  String.raw`^[ \t]*(?![+-]\p{Zs}+${AMOUNT})(?:[-*+]|(\d+[.)]))\s+(?:\[[ xX]\]\s+)?`,
  'gmu',
);

/**
 * Converts Markdown to one line of plain text, for notifications and search results.
 *
 * The order matters. Code blocks come first, so that marks inside them are removed too. Pictures come before links,
 * because they look like links. `{0,999}` limits the search for a closing mark: a message may have many unclosed ones.
 */
export const markdownToPlainText = (markdown: string): string =>
  markdown
    .slice(0, MAX_LENGTH)
    // Code blocks. An unclosed one reaches to the end of the text.
    .replace(/```[\s\S]*?(?:```|$)/g, ' [Code] ')
    .replace(/~~~[\s\S]*?(?:~~~|$)/g, ' [Code] ')
    // Pictures and links
    .replace(/!\[([^[\]]*)\]\([^)]*\)/g, '$1')
    .replace(/\[([^[\]]+)\]\((?:[^()\s]|\([^()]*\))*\)/g, '$1')
    // Tables: the line below the header, and vertical bars
    .replace(/^(?=.*--)[|:\t -]+$/gm, ' ')
    .replace(/\|/g, ' ')
    // Headings, quotes, bullets, checkboxes and rules. Numbers stay, because "4. Januar" is a date and not a list item.
    .replace(/^[ \t]{0,3}#{1,6}\s+/gm, '')
    .replace(/^[ \t]*>+\s?/gm, '')
    .replace(ITEM, '$1 ')
    .replace(/^[ \t]*(?:[-*_][ \t]*){3,}$/gm, ' ')
    // Marks for code, bold, italic and strikethrough. Signs between letters or digits stay, as in 80*40 or snake_case.
    .replace(/`([^`]*)`/g, '$1')
    .replace(/(?<![\p{L}\d_*])\*\*(?=\S)([\s\S]{0,999}?\S)\*\*(?![\p{L}\d_*])/gu, '$1')
    .replace(/(?<![\p{L}\d_])__(?=\S)([\s\S]{0,999}?\S)__(?![\p{L}\d_])/gu, '$1')
    .replace(/(?<![\p{L}\d_*])\*(?=\S)([^*\n]*[^*\s])\*(?![\p{L}\d_*])/gu, '$1')
    .replace(/(?<![\p{L}\d_])_(?=\S)([^_\n]*[^_\s])_(?![\p{L}\d_])/gu, '$1')
    .replace(/~~(?=\S)([\s\S]{0,999}?\S)~~/g, '$1')
    .replace(/\s+/g, ' ')
    .trim();

/** The plain text by message. A changed message is a new object, so no entry becomes stale. */
const cache = new WeakMap<{ content: string }, string>();

export function plainTextOf(message: { content: string }): string {
  let text = cache.get(message);
  if (text === undefined) {
    text = markdownToPlainText(message.content);
    cache.set(message, text);
  }
  return text;
}
