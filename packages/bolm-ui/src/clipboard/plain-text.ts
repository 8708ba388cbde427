/**
 * Turns a copied piece of the page into plain text. `plainText` splits the copy into lines and
 * blocks, and `blockText` formats each block by its kind. Lists, quotations and cells call
 * `plainText` again for their content, so nested structures work at any depth.
 */
const BLOCKS = 'blockquote, div, h1, h2, h3, h4, h5, h6, hr, li, ol, p, pre, table, ul';

/**
 * A label that repeats the address stays alone, and one that is only its beginning gives way to
 * the full address.
 */
function linkText(label: string, address: string): string {
  const bare = address.replace(/^\w+:(?:\/\/)?/, '');
  if (label === address || label === bare) return label;
  return !label || bare.startsWith(`${label}/`) ? address : `${label} (${address})`;
}

function lineOf(node: Node): string {
  if (node instanceof Text) return node.data;
  if (node instanceof HTMLBRElement) return '\n';
  const line = [...node.childNodes].map(lineOf).join('');
  return node instanceof HTMLAnchorElement ? linkText(line.trim(), node.getAttribute('href')!) : line;
}

/** Returns an item's number or bullet. An item with a checkbox has none. */
const markerOf = (text: string, number: number | undefined) => {
  // Compares with undefined because 0 is a valid number.
  if (number !== undefined) return `${number}. `;
  return /^[☐☑]/.test(text) ? '' : '- ';
};

/** Returns the number of each item. Items without their own number continue the count. */
export function itemNumbers(list: HTMLOListElement): number[] {
  // One less, so that the first item gets `start` itself. With start 3 and a second item of value
  // 7, three items get 3, 7 and 8.
  let number = list.start - 1;
  return [...list.children].map((item) => {
    number = Number(item.getAttribute('value') ?? number + 1);
    return number;
  });
}

function listText(list: Element): string {
  const numbers = list instanceof HTMLOListElement ? itemNumbers(list) : [];
  const items = [...list.children].map((item, i) => {
    const text = plainText(item);
    const marker = markerOf(text, numbers[i]);
    // Indents further lines to the width of the marker: four spaces after "10. ", two if there is
    // none.
    return marker + text.replace(/\n(?=.)/g, `\n${' '.repeat(marker.length || 2)}`);
  });
  return items.join('\n');
}

export const cellsOf = (table: HTMLTableElement): string[][] =>
  [...table.rows].map((row) => [...row.cells].map((cell) => plainText(cell)));

function blockText(block: Element): string {
  if (block instanceof HTMLTableElement) {
    // A line break inside a cell would look like a new row.
    const rows = cellsOf(block).map((row) => row.map((cell) => cell.replace(/\s*\n\s*/g, ' ')).join('\t'));
    return rows.join('\n');
  }
  if (block.matches('ol, ul')) return listText(block);
  if (block.matches('blockquote')) return plainText(block).replace(/^/gm, '> ');
  return block.matches('pre') ? block.textContent : plainText(block);
}

/** Converts copied content to plain text. Lists get "-" or numbers, quotations ">", as people type them. */
export function plainText(copy: Element): string {
  const blocks: { text: string; apart: boolean }[] = [];
  let line = '';
  const endLine = () => {
    blocks.push({ text: line.replace(/ +$/, ''), apart: false });
    line = '';
  };
  const read = (parent: Element) => {
    for (const node of parent.childNodes) {
      if (node instanceof Element && node.matches(BLOCKS)) {
        endLine();
        // A `div` only ends the line. Other blocks get a blank line around them, except directly
        // in a list item, where a nested list must follow its text closely.
        if (node.tagName === 'DIV') read(node);
        else blocks.push({ text: blockText(node), apart: copy.tagName !== 'LI' });
        endLine();
      } else line += lineOf(node);
    }
  };
  read(copy);
  endLine();
  // Empty blocks go first, so they can't add separators. One `apart` neighbour is enough for a
  // blank line.
  return blocks
    .filter(({ text }) => text.trim())
    .map(({ text, apart }, i, all) => (i ? (apart || all[i - 1]!.apart ? '\n\n' : '\n') : '') + text)
    .join('');
}
