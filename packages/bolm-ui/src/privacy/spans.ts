import { escapePattern } from './split-terms';

/** One spot of a text that leaves the organisation only as a placeholder. */
export interface PseudonymSpan {
  start: number;
  end: number;
  original: string;
  placeholder: string;
  type: string;
}

interface PreviewPart {
  /** For a replaced part, its placeholder. */
  text: string;
  original?: string | null;
  type?: string | null;
}

/** Short texts without a capital, digit or sign of an address hold nothing personal. */
export const worthPreviewing = (text: string): boolean => {
  const trimmed = text.trim();
  return trimmed.length >= 3 && /[\p{Lu}\p{N}@]/u.test(trimmed);
};

/** The service cuts the text into parts; their places follow from the text itself. */
export function spansFromParts(text: string, parts: readonly PreviewPart[]): PseudonymSpan[] {
  const spans: PseudonymSpan[] = [];
  let at = 0;
  for (const part of parts) {
    const written = part.original ?? part.text;
    const start = text.indexOf(written, at);
    // A part that the text doesn't hold would put every later mark in the wrong place.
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

/** Moves marks along with an edit; whatever the edit touches loses its mark. */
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

/** The first place of a value that no earlier span holds. */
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

/** The first place of a term, whatever its letter case and blanks. */
export function locateTerm(text: string, term: string): { start: number; end: number } | null {
  const words = term.trim().split(/\s+/).map(escapePattern).join('\\s+');
  // Not by lower-casing the text: some letters grow by that, and the place would be wrong.
  const match = words && new RegExp(words, 'iu').exec(text);
  return match ? { start: match.index, end: match.index + match[0].length } : null;
}

/** A selection without the marks and blanks that came along at its ends. */
export const cleanTerm = (term: string): string =>
  term
    .replace(/\s+/g, ' ')
    .replace(/^[\s"'„“”‚‘’«»([{<*_`.,;:!?-]+/u, '')
    .replace(/[\s"'„“”‚‘’«»)\]}>*_`.,;:!?-]+$/u, '');

const SENTENCE_MAX = 240;

/** The sentence around a spot, with the other personal values in it hidden. */
export function sentenceAround(
  text: string,
  spot: { start: number; end: number },
  others: readonly PseudonymSpan[] = [],
): string {
  const first = Math.max(0, spot.start - SENTENCE_MAX / 2);
  const after = text.slice(spot.end);
  const from = first + text.slice(first, spot.start).search(/[^.!?\n]*$/);
  const ends = after.search(/[.!?\n]/);
  const to = Math.min(ends < 0 ? text.length : spot.end + ends + 1, spot.end + SENTENCE_MAX / 2);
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
