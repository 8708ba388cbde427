const DECEPTIVE = new RegExp(
  [
    // Invisible characters, and unusual blanks.
    /(?! |\n|\uFE0F)[\p{Default_Ignorable_Code_Point}\p{Cc}\p{Z}\u2800\uFFF9-\uFFFB]/u,
    // Characters that look exactly like a sign with a meaning in commands and paths: ; ` - . / \ | : ~
    /[\u037E\u1FEF\u2010\u2011\u2024\u2044\u2215\u2216\u01C0\u2223\u2236\uA789\u223C]/u,
    // U+FE0F colours an emoji, and is part of keys such as 1️⃣. Anywhere else, it is invisible.
    /(?<!\p{Extended_Pictographic})\uFE0F(?!\u20E3)/u,
    // The fourth accent on a letter and any further one, which could cover other lines.
    /(?<=\p{M}{3})\p{M}/u,
  ]
    .map(({ source }) => source)
    .join('|'),
  'gu',
);

/** Shows the code of each deceptive character, such as "\u{202E}". Marking a text twice changes nothing. */
export const markCharacters = (text: string): string =>
  text.replace(DECEPTIVE, (char) =>
    char === '\t' ? '⇥' : `\\u{${char.codePointAt(0)?.toString(16).toUpperCase()}}`,
  );
