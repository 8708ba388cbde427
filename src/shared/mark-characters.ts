const DECEPTIVE = new RegExp(
  [
    // Invisible characters, and unusual blanks.
    /(?! |\n|\uFE0F)[\p{Default_Ignorable_Code_Point}\p{Cc}\p{Z}\u2800\uFFF9-\uFFFB]/u,
    // Characters that look exactly like a sign with a meaning in commands and paths: ; ` ' - . / \ | : ~
    /[\u037E\u1FEF\u02C8\uA78C\u2010\u2011\u2024\u2044\u2215\u2216\u01C0\u2223\u2236\uA789\u223C]/u,
    // U+FE0F colours an emoji, and is part of keys such as 1️⃣. Anywhere else, it is invisible.
    /(?<!\p{Extended_Pictographic})\uFE0F(?!\u20E3)/u,
    // An accent on a blank or sign, which can make it look like another sign, such as "/".
    /(?<![\p{L}\p{M}\p{N}])(?!\uFE0F)\p{M}/u,
    // The fourth accent on a letter and any further one, which could cover other lines.
    /(?<=\p{M}{3})\p{M}/u,
  ]
    .map(({ source }) => source)
    .join('|'),
  'gu',
);

/** Letters of scripts that are written from right to left, such as Hebrew and Arabic. */
const RIGHT_TO_LEFT =
  '\\u0590-\\u08FF\\uFB1D-\\uFDFF\\uFE70-\\uFEFE\\u{10800}-\\u{10FFF}\\u{1E800}-\\u{1EFFF}';
const RIGHT_TO_LEFT_WORDS = new RegExp(`[${RIGHT_TO_LEFT}]+(?: [${RIGHT_TO_LEFT}]+)*`, 'gu');
const ISOLATES = new RegExp(`\\u2068(?=[${RIGHT_TO_LEFT}])|(?<=[${RIGHT_TO_LEFT}])\\u2069`, 'gu');

/** Shows the code of each deceptive character, such as "\u{202E}". A marked text may be marked again. */
export const markCharacters = (text: string): string =>
  text
    .replace(ISOLATES, '')
    .replace(DECEPTIVE, (char) =>
      char === '\t' ? '⇥' : `\\u{${char.codePointAt(0)?.toString(16).toUpperCase()}}`,
    )
    // Isolate such words. Otherwise, the signs between two of them would be reversed too: "/*" would look like "*/".
    .replace(RIGHT_TO_LEFT_WORDS, '\u2068$&\u2069');
