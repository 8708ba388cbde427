import { kitLanguage } from '../language';

type Cell = string | number;

/** Spreadsheets run a cell that begins like a formula; a number may keep its sign. */
const isFormula = (cell: string) =>
  /^[=@\t\r]/.test(cell) || (/^[+-]/.test(cell) && !/^[+-][\d.,\s%€$]*$/.test(cell));

function csvCell(text: string): string {
  const cell = isFormula(text) ? `'${text}` : text;
  return /[",;\n\r]/.test(cell) ? `"${cell.replaceAll('"', '""')}"` : cell;
}

/**
 * Rows as a CSV file, as spreadsheets of the person's language expect it; the mark at its start lets them read
 * umlauts.
 */
export function csvBlob(rows: readonly (readonly Cell[])[]): Blob {
  const isGerman = kitLanguage() === 'de';
  const written = (cell: Cell) =>
    typeof cell === 'number' ? String(cell).replace('.', isGerman ? ',' : '.') : csvCell(cell);
  const lines = rows.map((row) => row.map(written).join(isGerman ? ';' : ','));
  return new Blob([`\ufeff${lines.join('\r\n')}`], { type: 'text/csv;charset=utf-8' });
}
