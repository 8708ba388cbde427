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

/** Matches lines such as "+ 5 %" and "24. - 26. Dezember", whose signs don't mark list items. */
const COUNTING = /^(?:[-*] +)?(?:\+|\d+\. +[-+]) +\d/m;

const FOOTNOTE_MARK = /\[\^[^[\]]+\](?!:)/;

/** Returns the syntax for chats, where dashes don't underline a heading and "[Kunde]: Sonnenschein" defines no link. */
export function chatSyntax(text: string): Extension {
  const disabled = ['setextUnderline', 'definition'];
  // With a code block, lists stay enabled: a diff in the block has such lines too.
  if (COUNTING.test(text) && !text.includes('```')) disabled.push('list');
  // A footnote is shown only if a mark in the text refers to it. Without one, it stays ordinary text.
  if (!FOOTNOTE_MARK.test(text)) disabled.push('gfmFootnoteDefinition');
  return { disable: { null: disabled }, flow: { null: endQuote(text.split('\n')) } };
}
