import type { Lang } from '@/lib/texts/translate';

export const COMPOSER_MAX_CHARS = 50_000;

/** Returns the length as people count it: an emoji is one character. White space around the text doesn't count. */
export function codePointLength(text: string): number {
  let length = 0;
  for (const _ of text.trim()) length += 1;
  return length;
}

/** Counts code points only if there may be too many, since this runs on every key press. */
export const isTooLong = (text: string): boolean =>
  text.length > COMPOSER_MAX_CHARS && codePointLength(text) > COMPOSER_MAX_CHARS;

export const groupDigits = (value: number, lang: Lang): string =>
  String(Math.trunc(value)).replace(/\B(?=(\d{3})+$)/g, lang === 'de' ? '.' : ',');
