/**
 * Characters that are invisible or change how their neighbours look. These include the fourth accent on a letter and
 * any further one, which could cover other lines, but not U+FE0F, which colours an emoji.
 */
const DECEPTIVE =
  /(?!\n|\uFE0F)[\p{Default_Ignorable_Code_Point}\p{Cc}\u2028\u2029\u2800\uFFF9-\uFFFB]|(?<=\p{M}{3})\p{M}/gu;

/** Shows the code of each deceptive character, such as "\u{202E}". Marking a text twice changes nothing. */
export const markCharacters = (text: string): string =>
  text.replace(DECEPTIVE, (char) =>
    char === '\t' ? '⇥' : `\\u{${char.codePointAt(0)?.toString(16).toUpperCase()}}`,
  );
