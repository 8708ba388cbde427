import { copyContent, MARKS } from './copy-content';
import { cellsOf, plainText } from './plain-text';

/** Content of the page, ready for the clipboard. */
export interface ClipboardContent {
  text: string;
  /** The content as HTML. Empty if it is only text, so that pasted text takes on the style around it. */
  html: string;
}

/** If a selection spans several items, rows or cells of these elements, the copy stays a list or table. */
const PARTS = 'ol, table, tbody, tfoot, thead, tr, ul';

/** Copies the content of a range, without the page's styles and controls. */
function copyWords(range: Range): HTMLElement {
  const shared = range.commonAncestorContainer;
  let root = shared instanceof Element ? shared : shared.parentElement!;
  while (root.matches(PARTS)) root = root.parentElement!;
  const copy = document.createElement('div');
  copyContent(root, range, copy);
  return copy;
}

function contentOf(element: Element): Range {
  const range = document.createRange();
  range.selectNodeContents(element);
  return range;
}

export function clipboardContentOfRange(range: Range): ClipboardContent {
  const copy = copyWords(range);
  return { text: plainText(copy), html: copy.querySelector(MARKS) ? copy.innerHTML : '' };
}

export const clipboardContentOf = (element: Element): ClipboardContent =>
  clipboardContentOfRange(contentOf(element));

/** Returns the cells of the table in an element. */
export const tableCellsOf = (element: Element): string[][] =>
  cellsOf(copyWords(contentOf(element)).querySelector('table')!);
