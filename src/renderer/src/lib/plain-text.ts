/** Far more than is shown anywhere. What lies behind is not searched either: every message is converted for that. */
const LONGEST = 20_000;

/**
 * One line of plain text, for notifications and result lines.
 *
 * The order matters: code blocks go first, so marks inside them vanish with them; pictures go before links, so their
 * words aren't read as a link. `{0,999}` keeps a message full of open marks from being searched to its end for each.
 */
export const markdownToPlainText = (markdown: string): string =>
  markdown
    .slice(0, LONGEST)
    // Code blocks, to their end or that of the text
    .replace(/```[\s\S]*?(?:```|$)/g, ' [Code] ')
    .replace(/~~~[\s\S]*?(?:~~~|$)/g, ' [Code] ')
    // Pictures and links
    .replace(/!\[([^[\]]*)\]\([^)]*\)/g, '$1')
    .replace(/\[([^[\]]+)\]\((?:[^()\s]|\([^()]*\))*\)/g, '$1')
    // Tables: the line below the head, and bars
    .replace(/^(?=.*--)[|:\t -]+$/gm, ' ')
    .replace(/\|/g, ' ')
    // Headings, quotes, bullets and boxes to tick, rules. Numbers stay: "4. Januar" isn't the fourth item of a list.
    .replace(/^[ \t]{0,3}#{1,6}\s+/gm, '')
    .replace(/^[ \t]*>+\s?/gm, '')
    .replace(/^[ \t]*(?:[-*+]|(\d+[.)]))\s+(?:\[[ xX]\]\s+)?/gm, '$1 ')
    .replace(/^[ \t]*(?:[-*_][ \t]*){3,}$/gm, ' ')
    // Marks around words. Between letters or digits, as in 80*40 and snake_case, a sign is no mark.
    .replace(/`([^`]*)`/g, '$1')
    .replace(/(?<![\p{L}\d_*])\*\*(?=\S)([\s\S]{0,999}?\S)\*\*(?![\p{L}\d_*])/gu, '$1')
    .replace(/(?<![\p{L}\d_])__(?=\S)([\s\S]{0,999}?\S)__(?![\p{L}\d_])/gu, '$1')
    .replace(/(?<![\p{L}\d_*])\*(?=\S)([^*\n]*[^*\s])\*(?![\p{L}\d_*])/gu, '$1')
    .replace(/(?<![\p{L}\d_])_(?=\S)([^_\n]*[^_\s])_(?![\p{L}\d_])/gu, '$1')
    .replace(/~~(?=\S)([\s\S]{0,999}?\S)~~/g, '$1')
    .replace(/\s+/g, ' ')
    .trim();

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
