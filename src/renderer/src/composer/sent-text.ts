/** Begins with an empty cell, and has another one beside it or below. */
const TABLE_WITH_EMPTY_CORNER = /^\t+\S.*(?:\t|\n.*\t)/;

/** Without the blanks around it. The tab of a copied table whose first cell is empty is part of the table. */
export function sentText(text: string): string {
  const ended = text.trimEnd();
  return TABLE_WITH_EMPTY_CORNER.test(ended) ? ended : ended.trimStart();
}
