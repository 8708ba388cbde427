import { itemNumbers } from './plain-text';

/** Elements that add structure or meaning to a text, such as lists and links. */
export const MARKS =
  'a, b, blockquote, code, del, em, h1, h2, h3, h4, h5, h6, hr, li, ol, pre, s, strong, table, tbody, td, tfoot, th, thead, tr, ul';
const KEPT = `br, p, ${MARKS}`;
const WORDLESS = 'audio, canvas, iframe, img, input, script, select, style, svg, textarea, video';
const ADDRESS = /^(?:https?|mailto|tel):/i;

function saysMore(element: Element, within: Element): boolean {
  if (element.tagName === 'A') return ADDRESS.test(element.getAttribute('href') ?? '');
  // A list without bullets is only layout, so it isn't copied as a list.
  if (element.matches('ol, ul')) return getComputedStyle(element).listStyleType !== 'none';
  return element.tagName === 'LI' ? within.matches('ol, ul') : element.matches(KEPT);
}

function emptyCopy(element: Element, range: Range, within: Element): HTMLElement {
  const copy = document.createElement(saysMore(element, within) ? element.tagName : 'div');
  if (copy instanceof HTMLAnchorElement) copy.setAttribute('href', element.getAttribute('href')!);
  if (copy instanceof HTMLOListElement) {
    const first = [...element.children].findIndex((item) => range.intersectsNode(item));
    copy.start = itemNumbers(element as HTMLOListElement)[first] ?? 1;
  }
  const number = copy instanceof HTMLLIElement && element.getAttribute('value');
  if (number) copy.setAttribute('value', number);
  return copy;
}

/** Copies the selected part of a text. Repeated spaces are kept only where the page shows them. */
function takeText(node: Text, range: Range, copy: HTMLElement, whiteSpace: string): void {
  const from = node === range.startContainer ? range.startOffset : 0;
  const to = node === range.endContainer ? range.endOffset : node.length;
  const words = node.data.slice(from, to);
  const shown = /^(?:pre|break)/.test(whiteSpace);
  if (shown && /\s\s|[\t\n]/.test(words) && !copy.closest('pre')) {
    const spaced = document.createElement('span');
    spaced.style.whiteSpace = 'pre-wrap';
    spaced.append(words);
    copy.append(spaced);
  } else copy.append(shown ? words : words.replace(/\s+/g, ' '));
}

/** Adds the selected content of an element to a copy: its text and structure, without its styles. */
export function copyContent(element: Element, range: Range, copy: HTMLElement, inLine = false): void {
  const { userSelect, visibility, whiteSpace } = getComputedStyle(element);
  const counts = userSelect !== 'none' && visibility !== 'hidden';
  if (counts) copy.append(element.getAttribute('data-written') ?? '');
  const before = copy.childNodes.length;
  for (const node of element.childNodes) {
    if (!range.intersectsNode(node)) continue;
    if (node instanceof Text && counts) takeText(node, range, copy, whiteSpace);
    if (!(node instanceof Element) || node.matches(WORDLESS)) continue;
    const { display } = getComputedStyle(node);
    // Rows that a long table has folded are copied too.
    if (display === 'none' && node.tagName !== 'TR') continue;
    const flows = inLine || display.startsWith('inline');
    // Separates the texts of boxes that are next to each other.
    if (inLine && !display.startsWith('inline') && copy.childNodes.length > before) copy.append(' ');
    const part = emptyCopy(node, range, copy);
    if (flows && part.tagName === 'DIV') {
      copyContent(node, range, copy, true);
      continue;
    }
    copy.append(part);
    copyContent(node, range, part, flows);
    if (!part.textContent && !part.matches('br, hr, td, th')) part.remove();
    // Separates adjacent links, such as the sources of an answer.
    else if (part.tagName === 'A' && part.previousSibling instanceof HTMLAnchorElement) part.before(', ');
  }
}
