import { escapePattern } from './split-terms';

/** A part of a text that leaves the organisation only as a placeholder. */
export interface PseudonymSpan {
  start: number;
  end: number;
  original: string;
  placeholder: string;
  type: string;
}

interface PreviewPart {
  /** The placeholder, if the part was replaced. */
  text: string;
  original?: string | null;
  type?: string | null;
}

/** Returns false for very short texts and those without a capital letter, digit or @: they contain nothing personal. */
export const worthPreviewing = (text: string): boolean => {
  const trimmed = text.trim();
  return trimmed.length >= 3 && /[\p{Lu}\p{N}@]/u.test(trimmed);
};

/** Finds the positions of the replaced parts. The service sends all parts of the text, but no positions. */
export function spansFromParts(text: string, parts: readonly PreviewPart[]): PseudonymSpan[] {
  const spans: PseudonymSpan[] = [];
  let at = 0;
  for (const part of parts) {
    const written = part.original ?? part.text;
    const start = text.indexOf(written, at);
    // Skips a part that isn't in the text, since it would shift all later marks.
    if (!written || start < 0) continue;
    const end = start + written.length;
    if (part.original) {
      const { original, type } = part;
      spans.push({ start, end, original, placeholder: part.text, type: type ?? '' });
    }
    at = end;
  }
  return spans;
}

/** Adjusts the marks to an edit of the text. Marks that the edit touches are removed. */
export function rebaseSpans(before: string, after: string, spans: readonly PseudonymSpan[]): PseudonymSpan[] {
  const shorter = Math.min(before.length, after.length);
  let head = 0;
  while (head < shorter && before[head] === after[head]) head += 1;
  let tail = 0;
  while (tail < shorter - head && before.at(-1 - tail) === after.at(-1 - tail)) tail += 1;
  const shift = after.length - before.length;
  return spans.flatMap((span) => {
    if (span.end <= head) return [span];
    if (span.start < before.length - tail) return [];
    return [{ ...span, start: span.start + shift, end: span.end + shift }];
  });
}

/** Adds each span's position in the text. Spans with the same value get successive positions. */
export function locateSpans(
  text: string,
  spans: readonly Omit<PseudonymSpan, 'start' | 'end'>[],
): PseudonymSpan[] {
  const taken = new Map<string, number>();
  return spans.flatMap((span) => {
    const start = text.indexOf(span.original, taken.get(span.original) ?? 0);
    if (start < 0 || !span.original) return [];
    const end = start + span.original.length;
    taken.set(span.original, end);
    return [{ ...span, start, end }];
  });
}

/** Finds the first occurrence of a term, whatever its letter case and spaces. */
export function locateTerm(text: string, term: string): { start: number; end: number } | null {
  const words = term.trim().split(/\s+/).map(escapePattern).join('\\s+');
  // Lower-casing the text instead could change its length, and the position would be wrong.
  const match = words && new RegExp(words, 'iu').exec(text);
  return match ? { start: match.index, end: match.index + match[0].length } : null;
}

/** Removes spaces and punctuation from the ends of a selected text. */
export const cleanTerm = (term: string): string =>
  term
    .replace(/\s+/g, ' ')
    .replace(/^[\s"'„“”‚‘’«»([{<*_`.,;:!?-]+/u, '')
    .replace(/[\s"'„“”‚‘’«»)\]}>*_`.,;:!?-]+$/u, '');

const SENTENCE_MAX = 240;
/** Punctuation within an email address, a link or a number doesn't end a sentence. */
const SENTENCE_END = /[.!?](?![\p{L}\p{N}])|\n/gu;

/** Returns the sentence around a position. Other personal values in it are replaced by an ellipsis. */
export function sentenceAround(
  text: string,
  spot: { start: number; end: number },
  others: readonly PseudonymSpan[] = [],
): string {
  const first = Math.max(0, spot.start - SENTENCE_MAX / 2);
  const last = Math.min(text.length, spot.end + SENTENCE_MAX / 2);
  const ends = [...text.slice(first, last).matchAll(SENTENCE_END)].map(({ index }) => first + index + 1);
  const from = ends.findLast((end) => end <= spot.start) ?? first;
  const to = ends.find((end) => end > spot.end) ?? last;
  let sentence = '';
  let at = from;
  for (const span of [...others].sort((a, b) => a.start - b.start)) {
    const apart = span.end <= spot.start || span.start >= spot.end;
    if (!apart || span.start < at || span.end > to) continue;
    sentence += `${text.slice(at, span.start)}…`;
    at = span.end;
  }
  return (sentence + text.slice(at, to)).trim();
}
