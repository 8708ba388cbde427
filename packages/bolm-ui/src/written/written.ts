import { cellsOf, plainText } from './plain-text';
import { MARKS, takeWords } from './take-words';

/** What somebody wrote, ready for the clipboard. */
export interface Written {
  text: string;
  /** The same with its links, lists and tables. Empty where the text says it all: so it takes on any look. */
  html: string;
}

/** These are nothing without what lies around them. */
const PARTS = 'ol, table, tbody, tfoot, thead, tr, ul';

/** What the range holds, without the page's looks and controls. */
function copyWords(range: Range): HTMLElement {
  const shared = range.commonAncestorContainer;
  let root = shared instanceof Element ? shared : shared.parentElement!;
  while (root.matches(PARTS)) root = root.parentElement!;
  const copy = document.createElement('div');
  takeWords(root, range, copy);
  return copy;
}

function contentOf(element: Element): Range {
  const range = document.createRange();
  range.selectNodeContents(element);
  return range;
}

export function readWritten(range: Range): Written {
  const copy = copyWords(range);
  return { text: plainText(copy), html: copy.querySelector(MARKS) ? copy.innerHTML : '' };
}

export const writtenIn = (element: Element): Written => readWritten(contentOf(element));

/** Of the table in an element. */
export const writtenCells = (element: Element): string[][] =>
  cellsOf(copyWords(contentOf(element)).querySelector('table')!);
