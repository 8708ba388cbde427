/** Spreadsheets run a cell that begins like a formula; a number may keep its sign. */
const isFormula = (cell: string) =>
  /^[=@\t\r]/.test(cell) || (/^[+-]/.test(cell) && !/^[+-][\d.,\s%€$]*$/.test(cell));

function csvCell(text: string): string {
  const cell = isFormula(text) ? `'${text}` : text;
  return /[",\n\r]/.test(cell) ? `"${cell.replaceAll('"', '""')}"` : cell;
}

/** Rows as a CSV file; the mark at its start lets spreadsheets read umlauts. */
export const csvBlob = (rows: readonly (readonly string[])[]): Blob =>
  new Blob([`\ufeff${rows.map((row) => row.map(csvCell).join(',')).join('\r\n')}`], {
    type: 'text/csv;charset=utf-8',
  });
