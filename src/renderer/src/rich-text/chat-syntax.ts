import type { ListItem } from 'mdast';
import type { Extension as TreeExtension } from 'mdast-util-from-markdown';
import type { Code, Construct, Extension, State } from 'micromark-util-types';

const isOneOf = (characters: RegExp) => (code: Code) =>
  characters.test(code === null ? ' ' : String.fromCharCode(code));
const isWord = isOneOf(/[\p{L}\p{N}]/u);

/** Keeps Markdown marks as text if a certain kind of character precedes them and a letter or digit follows. */
const typed = (mayPrecede: (code: Code) => boolean, signs: string): Construct => ({
  tokenize(effects, ok, nok) {
    let rest = signs;
    const take: State = (code) => {
      if (!rest) {
        effects.exit('data');
        return isWord(code) ? ok(code) : nok(code);
      }
      if (code !== rest.charCodeAt(0)) return nok(code);
      rest = rest.slice(1);
      effects.consume(code);
      return take;
    };
    if (!mayPrecede(this.previous)) return nok;
    effects.enter('data');
    return take;
  },
});

/** Markdown marks that people also type as ordinary characters. */
export const typedSigns: Extension = {
  text: {
    // A star within "80*40*30 cm" or "Kolleg*innen und Kund*innen"
    42: typed(isWord, '*'),
    // The two backslashes that begin "\\nas\daten", but not those in "C:\\Users"
    92: typed(isOneOf(/[^\p{L}\p{N}:\\]/u), '\\\\'),
  },
};

export const typedNumbers: TreeExtension = {
  exit: {
    listItemValue(token) {
      const item = this.stack.at(-1) as ListItem;
      item.data = { number: Number(this.sliceSerialize(token)) };
    },
  },
};

const isQuoted = (line = '') => /^ {0,3}>/.test(line);

/** Ends a quote after its last line with a ">", so that an answer right below isn't part of the quote. */
const endQuote = (lines: string[]): Construct => ({
  tokenize(_effects, ok, nok) {
    const { line } = this.now();
    return this.interrupt && isQuoted(lines[line - 2]) && !isQuoted(lines[line - 1]) ? ok : nok;
  },
});

/**
 * Returns one character for each line: a blank if it may begin a list item, else its sign or a dot. In groups such as
 * "+ günstig" above "- laut", lines begin no list item, because their bullets would look equal. Tasks always do.
 */
const opposedSigns = (lines: string[]): string =>
  lines
    .map((line) => (/^(?:[+-] +\[[ x]\] |\s*$)/i.test(line) ? ' ' : (/^[+-](?= )/.exec(line)?.[0] ?? '.')))
    .join('')
    .replace(/[+-][+.-]*/g, (group) => (/\+\.*-|-\.*\+/.test(group) ? group : ' '.repeat(group.length)));

/** Keeps the signs of "24. - 26. Dezember", and of "+ 5 %" and "- 3 %" below each other: they start no list item. */
const keepSigns = (lines: string[]): Construct => {
  const opposed = opposedSigns(lines);
  const sums = lines.some((line) => /^[> ]*\+ +\d/.test(line));
  const sign = sums ? /\+ |- +\d/y : /(?<=\d\. +)[-+] +\d/y;
  return {
    tokenize(_effects, _ok, nok) {
      const { line, column } = this.now();
      sign.lastIndex = column - 1;
      // Makes the parser look for a numbered list here. Since that can't begin with a sign, the line stays text.
      if ((column === 1 && opposed[line - 1] !== ' ') || sign.test(lines[line - 1] ?? ''))
        this.containerState = { type: 'listOrdered' };
      return nok;
    },
  };
};

/** Matches a fenced code block, also in a list item. While an answer is still arriving, its end may be missing. */
const CODE_BLOCK = /^[-+*\d.) ]*(`{3,}(?=[^`\n]*$)|~{3,})[\s\S]*?(?:(^ *\1[`~]*\s*$)|(?![\s\S]))/gm;

const FOOTNOTE_MARK = /\[\^[^[\]]+\](?!:)/;

/** Returns the syntax for chats, where dashes don't underline a heading and "[Kunde]: Sonnenschein" defines no link. */
export function chatSyntax(text: string): Extension {
  const disabled = ['setextUnderline', 'definition'];
  // A footnote is shown only if a mark in the text refers to it. Without one, it stays ordinary text.
  if (!FOOTNOTE_MARK.test(text)) disabled.push('gfmFootnoteDefinition');
  // The signs of changed lines in code don't affect the lists around it. If the end of the code is missing, they may be
  // those of a list below it.
  const lines = text
    .replace(CODE_BLOCK, (code, _start, end) => code.replace(/\n *[+-].*/g, end ? '\n.' : '\n'))
    .split('\n');
  const signs = keepSigns(lines);
  return { disable: { null: disabled }, document: { 43: signs, 45: signs }, flow: { null: endQuote(lines) } };
}
