import type { NumberedLine } from '@shared/bolm-bridge';
import { markCharacters } from '@shared/mark-characters';
import type { ApprovalLang } from './labels';
import { labels } from './labels';

/** Many empty lines or blanks in a row could push the text after them out of sight, so only their number is shown. */
const LINE_ENDS = /(\n(?:(?:[^\S\n]|⇥)*\n){3,}|\n)/g;
const BLANKS = /(?:[^\S\n]|⇥){40,}/g;

const markBlanks = (text: string): string => text.replace(BLANKS, (blanks) => ` ␣×${blanks.length} `);
const manyEnds = (ends: string): string => `⏎×${ends.split('\n').length - 1}`;

export const visible = (text: string): string =>
  markBlanks(markCharacters(text).replace(LINE_ENDS, (ends) => `${ends === '\n' ? '⏎' : manyEnds(ends)}\n`));

/** Like `visible`, but returns numbered lines. */
export function visibleLines(text: string): NumberedLine[] {
  const parts = markCharacters(text).split(LINE_ENDS);
  const lines: NumberedLine[] = [];
  let number = 1;
  for (let at = 0; at < parts.length; at += 2) {
    const [line = '', ends = ''] = parts.slice(at, at + 2);
    lines.push([number, markBlanks(line) + (ends.length > 1 ? manyEnds(ends) : '')]);
    number += ends.split('\n').length - 1;
  }
  return lines;
}

export function asText(value: unknown): string {
  if (typeof value === 'string') return value;
  return value === undefined || value === null ? '' : JSON.stringify(value);
}

/** Returns the text as one line. A shortened one ends with a note of its full length. */
export function preview(value: unknown, most: number, lang: ApprovalLang, from = 0): string {
  const text = asText(value);
  const line = `${from ? '… ' : ''}${visible(text.slice(from)).replaceAll('\n', ' ')}`;
  if (line.length <= most) return line;
  // Don't cut a surrogate pair in half.
  const start = line
    .slice(0, most)
    .replace(/[\uD800-\uDBFF]$/, '')
    .trimEnd();
  return `${start}… ${labels[lang].cut(most, text.length)}`;
}
