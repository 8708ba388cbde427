/** Matches a copied table whose first cell is empty: a tab at the start, and another one in the first two lines. */
const TABLE_WITH_EMPTY_CORNER = /^\t+\S.*(?:\t|\n.*\t)/;

/** Removes the white space around a text. A tab at the start stays if it is the empty first cell of a copied table. */
export function sentText(text: string): string {
  const ended = text.trimEnd();
  return TABLE_WITH_EMPTY_CORNER.test(ended) ? ended : ended.trimStart();
}
