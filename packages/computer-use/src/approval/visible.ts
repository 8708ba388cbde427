import type { NumberedLine } from '@shared/bolm-bridge';
import { markCharacters } from '@shared/mark-characters';
import type { ApprovalLang } from './labels';
import { labels } from './labels';

/** Many empty lines or blanks in a row could push the text after them out of sight, so only their number is shown. */
const LINE_ENDS = /(\n(?:[\t\p{Zs}]*\n){3,}|\n)/gu;
const BLANKS = /[\t\p{Zs}]{40,}/gu;

/** Shortens rows of blanks first. Otherwise, the code of each unusual blank would be shown. */
const markLine = (text: string): string =>
  markCharacters(text.replace(BLANKS, (blanks) => ` ${/[^\t ]/.exec(blanks)?.[0] ?? '␣'}×${blanks.length} `));
const manyEnds = (ends: string): string => `⏎×${ends.split('\n').length - 1}`;

export const visible = (text: string): string =>
  markLine(text.replace(LINE_ENDS, (ends) => `${ends === '\n' ? '⏎' : manyEnds(ends)}\n`));

/** Like `visible`, but in one line. */
export const inLine = (text: string): string => visible(text).replaceAll('\n', ' ');

/** Like `visible`, but returns numbered lines. */
export function visibleLines(text: string): NumberedLine[] {
  const parts = text.split(LINE_ENDS);
  const lines: NumberedLine[] = [];
  let number = 1;
  for (let at = 0; at < parts.length; at += 2) {
    const [line = '', ends = ''] = parts.slice(at, at + 2);
    lines.push([number, markLine(line) + (ends.length > 1 ? manyEnds(ends) : '')]);
    number += ends.split('\n').length - 1;
  }
  return lines;
}

export function asText(value: unknown): string {
  if (typeof value === 'string') return value;
  return value === undefined || value === null ? '' : JSON.stringify(value);
}

/** Returns the text as one line. If shortened, it begins at `from` and ends with a note of its full length. */
export function preview(value: unknown, most: number, lang: ApprovalLang, from = 0): string {
  const text = asText(value);
  const whole = inLine(text);
  if (whole.length <= most) return whole;
  const line = from ? `… ${inLine(text.slice(from))}` : whole;
  if (line.length <= most) return line;
  // Don't cut a surrogate pair in half.
  const start = line
    .slice(0, most)
    .replace(/[\uD800-\uDBFF]$/, '')
    .trimEnd();
  return `${start}… ${labels[lang].cut(most, text.length)}`;
}
