/**
 * Swaps ordinary spaces for no-break spaces and puts word joiners around hyphens, so that the
 * browser can't wrap there. The replacements come first, and the last word is then judged on their
 * result.
 */
const NO_BREAK_SPACE = '\u00a0';
const WORD_JOINER = '\u2060';

const COMPOUND = /(?<![\p{L}\p{N}])[\p{L}\p{N}]+(?:-[\p{L}\p{N}]+)+/gu;
const UNITS = [
  '€|\\$|£|%|kg|g|t|km|m|cm|mm|l|ml|Uhr|Std|Min|Sek|h|min|s|ms|MB|GB|KB|TB',
  '(?:Tag|Monat|Jahr)(?:en?)?|Wochen?',
  'days?|weeks?|months?|years?|hours?|hrs?|mins?|am|pm|Stück|pcs',
].join('|');
/**
 * The unit is only looked at, not consumed. The check after it keeps "5 guests" from matching as
 * "5 g".
 */
const NUMBER_AND_UNIT = new RegExp(`(\\d) (?=(?:${UNITS})(?![\\p{L}\\p{N}]))`, 'gu');
const WORD_AND_NUMBER = /(?<![\p{L}\p{N}])(\p{Lu}\p{L}{0,7}) (?=\d)/gu;

/** Keeps numbers with their units, and a short last word with the one before it, on one line. */
export function typesetText(text: string): string {
  const joined = text
    .replace(COMPOUND, (word) =>
      /\p{N}/u.test(word) ? word.replaceAll('-', `${WORD_JOINER}-${WORD_JOINER}`) : word,
    )
    .replace(NUMBER_AND_UNIT, `$1${NO_BREAK_SPACE}`)
    .replace(WORD_AND_NUMBER, `$1${NO_BREAK_SPACE}`);
  const line = joined.trimEnd();
  const last = line.lastIndexOf(' ');
  const tail = line.length - last - 1;
  // "Please check the new file" has 25 characters and a tail of 4, so "new file" stays together.
  const short = line.length >= 24 && last > 0 && tail <= 14 && line.lastIndexOf(' ', last - 1) >= 0;
  return short ? line.slice(0, last) + NO_BREAK_SPACE + line.slice(last + 1) : joined;
}
