import { cx } from 'bolm-ui/cx';
import { Dialog } from 'bolm-ui/dialog';
import { IconButton } from 'bolm-ui/icon-button';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { tableLabels } from '@/ui/tool-labels';

/** Longer tables are folded, with some slack so that a fold always hides more than a row or two. */
const ROWS_SHOWN = 12;
const ROWS_SLACK = 3;
const COPIED_MS = 1500;

const cells = (table: HTMLTableElement | null): string[][] =>
  [...(table?.rows ?? [])].map((row) => [...row.cells].map((cell) => (cell.textContent ?? '').trim()));

const csvCell = (text: string) => (/[",;\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text);

function saveCsv(table: HTMLTableElement | null, name: string): void {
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

/** Mounted when somebody comes near: a list with many tables would pay for buttons that nobody sees. */
function TableTools({
  className,
  labels,
  rows,
  cols,
  table,
  children,
}: TableToolProps & { table: () => HTMLTableElement | null }) {
  const [large, setLarge] = useState(false);
  const [copied, markCopied] = useCopied();
  const copy = async () => {
    const text = cells(table())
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
        onClick={() => saveCsv(table(), labels.title)}
      />
    </>
  );
  return (
    <div className="md-table-tools">
      {tools}
      <IconButton size="sm" icon="expand" label={labels.expand} onClick={() => setLarge(true)} />
      {large ? (
        <Dialog
          title={labels.title}
          description={labels.size.replace('{cols}', String(cols)).replace('{rows}', String(rows))}
          size="full"
          onClose={() => setLarge(false)}
          more={tools}
        >
          <div className={cx('md', className)}>
            <table>{children}</table>
          </div>
        </Dialog>
      ) : null}
    </div>
  );
}

interface TableToolProps {
  className?: string;
  labels: ReturnType<typeof tableLabels>;
  /** Without the head. */
  rows: number;
  cols: number;
  children: ReactNode;
}

/** A table in a text: it scrolls by itself, folds when long, opens large and leaves as text or file. */
export function TableTool(props: TableToolProps) {
  const { className, labels, rows, children } = props;
  const table = useRef<HTMLTableElement>(null);
  const [near, setNear] = useState(false);
  const [all, setAll] = useState(false);
  const folds = rows > ROWS_SHOWN + ROWS_SLACK;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notices that somebody comes near.
    <div className={className} onPointerEnter={() => setNear(true)} onFocus={() => setNear(true)}>
      <section
        className="md-table-scroll bw-scroll"
        aria-label={labels.region}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: a region that scrolls must be reachable by keyboard.
        tabIndex={0}
        data-folded={(folds && !all) || undefined}
      >
        <table ref={table}>{children}</table>
      </section>
      {near ? <TableTools {...props} table={() => table.current} /> : null}
      {folds ? (
        <button type="button" className="md-table-more" onClick={() => setAll(!all)}>
          {all ? labels.showLess : labels.showAll.replace('{n}', String(rows))}
        </button>
      ) : null}
    </div>
  );
}
