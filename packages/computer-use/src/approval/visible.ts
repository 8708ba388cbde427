import type { ApprovalLang } from './labels';
import { labels } from './labels';

/**
 * Characters that a person wouldn't see, or that change how their neighbours look. Only the one that colours an emoji
 * stays as it is.
 */
const INVISIBLE = /(?!\n|\uFE0F)[\p{Default_Ignorable_Code_Point}\p{Cc}\u2028\u2029\u2800\uFFF9-\uFFFB]/gu;

/** Many empty lines or blanks only push what follows out of sight: their number says as much. */
const LINE_ENDS = /\n(?:(?:[^\S\n]|⇥)*\n){3,}|\n/g;
const BLANKS = /(?:[^\S\n]|⇥){40,}/g;

export const visible = (text: string): string =>
  text
    .replace(INVISIBLE, (char) =>
      char === '\t' ? '⇥' : `\\u{${char.codePointAt(0)?.toString(16).toUpperCase()}}`,
    )
    .replace(LINE_ENDS, (ends) => (ends === '\n' ? '⏎\n' : `⏎×${ends.split('\n').length - 1}\n`))
    .replace(BLANKS, (blanks) => ` ␣×${blanks.length} `);

export function asText(value: unknown): string {
  if (typeof value === 'string') return value;
  return value === undefined || value === null ? '' : JSON.stringify(value);
}

/** One line that says where it was cut. */
export function preview(value: unknown, most: number, lang: ApprovalLang): string {
  const text = asText(value);
  const line = visible(text).replaceAll('\n', ' ');
  if (line.length <= most) return line;
  // Half a character at the cut would show as a broken one.
  const start = line
    .slice(0, most)
    .replace(/[\uD800-\uDBFF]$/, '')
    .trimEnd();
  return `${start}… ${labels[lang].cut(most, text.length)}`;
}
