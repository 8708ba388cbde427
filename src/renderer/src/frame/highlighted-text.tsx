/*
 * Shows a text with the parts that match the query marked.
 */
import { splitHighlights } from './search-text';

export function HighlightedText({ text, query }: { text: string; query: string }) {
  if (!query) return text;
  return splitHighlights(text, query).map(({ s, hit }, i) => (hit ? <mark key={i}>{s}</mark> : s));
}
