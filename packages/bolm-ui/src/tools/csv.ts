import { kitLanguage } from '../language';

type Cell = string | number;

/** Returns whether a spreadsheet would run the text as a formula. Numbers with a sign are harmless. */
const isFormula = (cell: string) =>
  /^[=@\t\r]/.test(cell) || (/^[+-]/.test(cell) && !/^[+-][\d.,\s%€$]*$/.test(cell));

function csvCell(text: string): string {
  const cell = isFormula(text) ? `'${text}` : text;
  return /[",;\n\r]/.test(cell) ? `"${cell.replaceAll('"', '""')}"` : cell;
}

/**
 * Returns the rows as a CSV file, with the separators that spreadsheets expect in the person's language. The byte
 * order mark lets them read umlauts.
 */
export function csvBlob(rows: readonly (readonly Cell[])[]): Blob {
  const isGerman = kitLanguage() === 'de';
  const written = (cell: Cell) =>
    typeof cell === 'number' ? String(cell).replace('.', isGerman ? ',' : '.') : csvCell(cell);
  const lines = rows.map((row) => row.map(written).join(isGerman ? ';' : ','));
  return new Blob([`\ufeff${lines.join('\r\n')}`], { type: 'text/csv;charset=utf-8' });
}
