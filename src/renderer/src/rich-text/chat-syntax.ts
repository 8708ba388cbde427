import type { List, ListItem, Parent, PhrasingContent } from 'mdast';
import type { Extension as TreeExtension } from 'mdast-util-from-markdown';
import type { Code, Construct, Extension, State } from 'micromark-util-types';
import { textNode } from './nodes';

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

export const typedMarkers: TreeExtension = {
  exit: {
    listItemValue(token) {
      const item = this.stack.at(-1) as ListItem;
      item.data = { number: Number(this.sliceSerialize(token)) };
    },
    listItemMarker(token) {
      const item = this.stack.at(-1) as ListItem;
      item.data = { ...item.data, sign: this.sliceSerialize(token) };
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

const DASH = /(?<=\d\. +)[-+] +\d/y;

/** Keeps the signs of "24. - 26. Dezember" and "3. + 4. Stock": they start no list item. */
const keepDashes = (lines: string[]): Construct => ({
  tokenize(_effects, _ok, nok) {
    const { line, column } = this.now();
    DASH.lastIndex = column - 1;
    // Makes the parser look for a numbered list here. Since that can't begin with a sign, the line stays text.
    if (DASH.test(lines[line - 1] ?? '')) this.containerState = { type: 'listOrdered' };
    return nok;
  },
});

type Block = Parent['children'][number];

const signOf = (block: Block | undefined) =>
  block?.type === 'list' ? block.children[0]?.data?.sign : undefined;

const isBelow = (block: Block, above: Block | undefined) =>
  block.position?.start.line === (above?.position?.end.line ?? 0) + 1;

/** Returns the first words of a list item, with its marker. Tasks and items that begin with another block have none. */
function typedWords({ checked, data, children: [block] }: ListItem): PhrasingContent[] | undefined {
  if (typeof checked === 'boolean') return undefined;
  let words = block?.type === 'paragraph' ? block.children : undefined;
  // "+ 5. Mai" is a list item within another one.
  if (block?.type === 'list' && block.children.length === 1 && block.children[0]?.children.length === 1)
    words = typedWords(block.children[0]);
  return words && [textNode(`${data?.number ?? ''}${data?.sign} `), ...words];
}

/** Returns whether the blocks are lists such as "+ günstig" right above "- laut", whose bullets would look equal. */
const areOpposed = (above: Block | undefined, below: Block | undefined) =>
  above?.type === 'list' &&
  below?.type === 'list' &&
  /^(?:\+-|-\+)$/.test(`${signOf(above)}${signOf(below)}`) &&
  isBelow(below, above.children.at(-1));

/** Returns whether a list contains an amount such as "+ 5 %". */
const hasSum = (list: List) =>
  signOf(list) === '+' &&
  list.children.some((item) => {
    const words = typedWords(item)?.[1];
    return words?.type === 'text' && /^\d/.test(words.value);
  });

/** Adds the items of a list as lines that begin with the typed marker. Tasks stay list items. */
function addLines(blocks: Block[], list: List): void {
  for (const item of list.children) {
    const words = typedWords(item);
    const [line, ...rest] = item.children;
    const above = blocks.at(-1);
    if (!words) {
      if (above?.type === 'list' && above.position === list.position) above.children.push(item);
      else blocks.push({ ...list, children: [item] });
      continue;
    }
    if (above?.type === 'paragraph' && isBelow(item, above)) {
      above.children.push(textNode('\n'), ...words);
      above.position = line?.position;
    } else blocks.push({ type: 'paragraph', children: words, position: line?.position });
    blocks.push(...rest);
  }
}

/** Shows the signs of sums, and of points for and against, as they were typed. */
export function keepSigns(blocks: Block[]): Block[] {
  const kept: Block[] = [];
  for (const [i, block] of blocks.entries()) {
    if (
      block.type === 'list' &&
      (hasSum(block) || areOpposed(blocks[i - 1], block) || areOpposed(block, blocks[i + 1]))
    )
      addLines(kept, block);
    else kept.push(block);
  }
  return kept;
}

const FOOTNOTE_MARK = /\[\^[^[\]]+\](?!:)/;

/** Returns the syntax for chats, where dashes don't underline a heading and "[Kunde]: Sonnenschein" defines no link. */
export function chatSyntax(text: string): Extension {
  const disabled = ['setextUnderline', 'definition'];
  // A footnote is shown only if a mark in the text refers to it. Without one, it stays ordinary text.
  if (!FOOTNOTE_MARK.test(text)) disabled.push('gfmFootnoteDefinition');
  const lines = text.split('\n');
  const dashes = keepDashes(lines);
  return {
    disable: { null: disabled },
    document: { 43: dashes, 45: dashes },
    flow: { null: endQuote(lines) },
  };
}
