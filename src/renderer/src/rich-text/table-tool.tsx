import { Dialog } from 'bolm-ui/dialog';
import { IconButton } from 'bolm-ui/icon-button';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { tableLabels } from '@/ui/tool-labels';

/** Longer tables are folded, with some slack so that a fold always hides more than a row or two. */
const ROWS_SHOWN = 12;
const ROWS_SLACK = 3;
const COPIED_MS = 1500;

const cells = (table: HTMLTableElement): string[][] =>
  [...table.rows].map((row) => [...row.cells].map((cell) => (cell.textContent ?? '').trim()));

const csvCell = (text: string) => (/[",;\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text);

function saveCsv(table: HTMLTableElement, name: string): void {
  const csv = cells(table)
    .map((row) => row.map(csvCell).join(','))
    .join('\r\n');
  // The mark at the start tells spreadsheets that the text is UTF-8.
  const address = URL.createObjectURL(new Blob([`\uFEFF${csv}`], { type: 'text/csv' }));
  const link = document.createElement('a');
  link.href = address;
  link.download = `${name}.csv`;
  link.click();
  setTimeout(() => URL.revokeObjectURL(address), 1000);
}

function useCopied(): [boolean, () => void] {
  const [copied, setCopied] = useState(0);
  useEffect(() => {
    if (!copied) return;
    const timer = setTimeout(() => setCopied(0), COPIED_MS);
    return () => clearTimeout(timer);
  }, [copied]);
  return [copied > 0, () => setCopied((count) => count + 1)];
}

/** A table in a text: it scrolls by itself, folds when long, opens large and leaves as text or file. */
export function TableTool({
  className,
  labels,
  children,
}: {
  className?: string;
  labels: ReturnType<typeof tableLabels>;
  children: ReactNode;
}) {
  const table = useRef<HTMLTableElement>(null);
  const [size, setSize] = useState({ rows: 0, cols: 0 });
  const [all, setAll] = useState(false);
  const [large, setLarge] = useState(false);
  const [copied, markCopied] = useCopied();

  // Counted after every drawing, since a growing answer adds rows.
  useEffect(() => {
    const rows = (table.current?.rows.length ?? 1) - 1;
    const cols = table.current?.rows[0]?.cells.length ?? 0;
    setSize((last) => (last.rows === rows && last.cols === cols ? last : { rows, cols }));
  });

  const folds = size.rows > ROWS_SHOWN + ROWS_SLACK;
  const copy = async () => {
    if (!table.current) return;
    const text = cells(table.current)
      .map((row) => row.join('\t'))
      .join('\n');
    await navigator.clipboard.writeText(text).then(markCopied, () => {});
  };
  const tools = (
    <>
      <IconButton
        size="sm"
        icon={copied ? 'check' : 'copy'}
        label={copied ? labels.copied : labels.copy}
        onClick={copy}
      />
      <IconButton
        size="sm"
        icon="download"
        label={labels.exportCsv}
        onClick={() => table.current && saveCsv(table.current, labels.title)}
      />
    </>
  );
  const drawn = <table>{children}</table>;
  return (
    <div className={className}>
      <section
        className="md-table-scroll bw-scroll"
        aria-label={labels.region}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: a region that scrolls must be reachable by keyboard.
        tabIndex={0}
        data-folded={(folds && !all) || undefined}
      >
        <table ref={table}>{children}</table>
      </section>
      <div className="md-table-tools">
        {tools}
        <IconButton size="sm" icon="expand" label={labels.expand} onClick={() => setLarge(true)} />
      </div>
      {folds ? (
        <button type="button" className="md-table-more" onClick={() => setAll(!all)}>
          {all ? labels.showLess : labels.showAll.replace('{n}', String(size.rows))}
        </button>
      ) : null}
      {large ? (
        <Dialog
          title={labels.title}
          description={labels.size.replace('{cols}', String(size.cols)).replace('{rows}', String(size.rows))}
          size="full"
          onClose={() => setLarge(false)}
          more={tools}
        >
          <div className="md md-table">{drawn}</div>
        </Dialog>
      ) : null}
    </div>
  );
}
