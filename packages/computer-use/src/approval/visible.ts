import type { ApprovalLang } from './labels';
import { labels } from './labels';

/** Characters that a person wouldn't see, or that change how their neighbours look. */
const INVISIBLE =
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what must be shown
  /[\u0000-\u0009\u000B-\u001F\u007F-\u009F\u00AD\u200B-\u200F\u2028-\u202E\u2060-\u2064\u2066-\u2069\uFEFF]/g;

export const visible = (text: string): string =>
  text
    .replace(INVISIBLE, (char) =>
      char === '\t' ? '⇥' : `\\u{${char.charCodeAt(0).toString(16).toUpperCase()}}`,
    )
    .replaceAll('\n', '⏎\n');

export function asText(value: unknown): string {
  if (typeof value === 'string') return value;
  return value === undefined || value === null ? '' : JSON.stringify(value);
}

/** One line that says where it was cut. */
export function preview(value: unknown, most: number, lang: ApprovalLang): string {
  const text = asText(value);
  const line = visible(text).replaceAll('⏎\n', '⏎ ');
  if (line.length <= most) return line;
  // Half a character at the cut would show as a broken one.
  const start = line
    .slice(0, most)
    .replace(/[\uD800-\uDBFF]$/, '')
    .trimEnd();
  return `${start}… ${labels[lang].cut(most, text.length)}`;
}
