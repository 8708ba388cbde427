import type { ListItem } from 'mdast';
import type { Extension as TreeExtension } from 'mdast-util-from-markdown';
import type { Code, Construct, Extension, State } from 'micromark-util-types';

const isOneOf = (characters: RegExp) => (code: Code) =>
  characters.test(code === null ? ' ' : String.fromCharCode(code));
const isWord = isOneOf(/[\p{L}\p{N}]/u);

/** Keeps signs as text between a character that may precede them and a letter or digit. */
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

/** Marks in Markdown that people also type as mere signs. */
export const typedSigns: Extension = {
  text: {
    // "80*40*30 cm", "Kolleg*innen und Kund*innen"
    42: typed(isWord, '*'),
    // "\\nas\daten", but not "C:\\Users"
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

/** Ends a quote with its last marked line: an answer below it isn't part of it. */
const endQuote = (lines: string[]): Construct => ({
  tokenize(_effects, ok, nok) {
    const { line } = this.now();
    return this.interrupt && isQuoted(lines[line - 2]) && !isQuoted(lines[line - 1]) ? ok : nok;
  },
});

/** Lines such as "+ 5 %" and "24. - 26. Dezember", whose signs are no bullets. */
const COUNTING = /^(?:[-*] +)?(?:\+|\d+\. +[-+]) +\d/m;

const FOOTNOTE_MARK = /\[\^[^[\]]+\](?!:)/;

/** In a chat, dashes underline no heading, and "[Kunde]: Sonnenschein" defines no link. */
export function chatSyntax(text: string): Extension {
  const disabled = ['setextUnderline', 'definition'];
  // A diff in a code block has such lines too.
  if (COUNTING.test(text) && !text.includes('```')) disabled.push('list');
  // Footnotes without a mark in the text wouldn't be shown.
  if (!FOOTNOTE_MARK.test(text)) disabled.push('gfmFootnoteDefinition');
  return { disable: { null: disabled }, flow: { null: endQuote(text.split('\n')) } };
}
