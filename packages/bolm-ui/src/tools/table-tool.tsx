import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Button } from '../button';
import { clipboardContentOf, tableCellsOf } from '../clipboard/clipboard-content';
import { cx } from '../cx';
import { Dialog } from '../dialog';
import { IconButton } from '../icon-button';
import { csvBlob } from './csv';
import { saveBlob } from './save-blob';
import { useCopied } from './use-copied';

/** A table with more rows than this is folded. */
const FOLD_FROM = 14;

interface TableLabels {
  expand: string;
  title: string;
  /** Contains the placeholders {cols} and {rows}. */
  size: string;
  /** Replaces `size` for a table with one row. */
  size1: string;
  copy: string;
  copied: string;
  exportCsv: string;
  region: string;
  /** Contains the placeholder {n}. */
  showAll: string;
  showLess: string;
}

interface TableToolProps {
  /** One `table` element. */
  children: ReactNode;
  labels: TableLabels;
  className?: string;
}

const fill = (text: string, values: Record<string, number>) =>
  text.replace(/\{(\w+)\}/g, (mark, name) => String(values[name] ?? mark));

/** A table that scrolls sideways and is folded when long. People can enlarge, copy and export it. */
export function TableTool({ children, labels, className }: TableToolProps) {
  const box = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState({ cols: 0, rows: 0 });
  const [all, setAll] = useState(false);
  const [open, setOpen] = useState(false);
  // The buttons are rendered on first use, because a conversation can contain many tables.
  const [near, setNear] = useState(false);
  const [copied, copy] = useCopied();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the table is measured when it changes
  useLayoutEffect(() => {
    const rows = box.current?.querySelector('table')?.rows ?? [];
    const next = { cols: rows[0]?.cells.length ?? 0, rows: Math.max(0, rows.length - 1) };
    setSize((last) => (last.cols === next.cols && last.rows === next.rows ? last : next));
  }, [children]);

  const folds = size.rows > FOLD_FROM;
  const actions = (
    <>
      <IconButton
        size="sm"
        icon={copied ? 'check' : 'copy'}
        label={copied ? labels.copied : labels.copy}
        onClick={() => {
          const { text, html } = clipboardContentOf(box.current!);
          copy(text, html);
        }}
      />
      <IconButton
        size="sm"
        icon="download"
        label={labels.exportCsv}
        onClick={() => saveBlob(csvBlob(tableCellsOf(box.current!)), `${labels.title}.csv`)}
      />
    </>
  );
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only detects the pointer and the focus.
    <div
      className={cx('bw-table', className)}
      data-folded={(folds && !all) || undefined}
      onPointerEnter={() => setNear(true)}
      onFocus={() => setNear(true)}
    >
      <div className="bw-table-frame">
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a region that scrolls must be reachable by keyboard */}
        <section ref={box} className="bw-table-scroll bw-scroll" aria-label={labels.region} tabIndex={0}>
          {children}
        </section>
        {near && (
          <div className="bw-table-tools">
            {actions}
            <IconButton size="sm" icon="expand" label={labels.expand} onClick={() => setOpen(true)} />
          </div>
        )}
      </div>
      {folds && (
        <Button variant="ghost" size="sm" onClick={() => setAll(!all)}>
          {all ? labels.showLess : fill(labels.showAll, { n: size.rows })}
        </Button>
      )}
      {open && (
        <Dialog
          title={labels.title}
          description={fill(size.rows === 1 ? labels.size1 : labels.size, size)}
          size="full"
          quietFocus
          more={actions}
          onClose={() => setOpen(false)}
        >
          <div className="bw-table bw-table-full">{children}</div>
        </Dialog>
      )}
    </div>
  );
}
