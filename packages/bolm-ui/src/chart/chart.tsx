/*
 * Shows one set of data as a plot, a pie or a table, and exports it as PNG, SVG or CSV. `Chart`
 * keeps what the person has chosen and derives from it, on each render, the points, series or
 * parts that `Plot` and `Pie` draw. These report selections and zooms back through callbacks.
 * Hidden entries and the zoom count in the full data, but the selected value counts in what is
 * currently visible. Image exports read the SVG from the page, so it must be rendered at that
 * moment. The enlarged chart is a second `Chart` in a dialog, with its own state.
 */
import { type KeyboardEvent, type Ref, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { Button } from '../button';
import { cx } from '../cx';
import { Dialog } from '../dialog';
import { IconButton } from '../icon-button';
import { Menu, MenuItem } from '../menu';
import type { ChartData } from './data';
import { dataBlob, pngBlob, svgBlob } from './export';
import { Pie } from './pie';
import { Plot } from './plot';
import { valueText } from './scale';

export type ChartFormat = 'png' | 'svg' | 'csv';

export interface ChartHandle {
  toggleTable: () => void;
  exportAs: (format: ChartFormat) => Promise<void>;
}

interface ChartLabels {
  showTable: string;
  showChart: string;
  export: string;
  exportPng: string;
  exportSvg: string;
  exportCsv: string;
  resetZoom: string;
  total: string;
  keyboardHint: string;
  legend: string;
  expand: string;
  empty: string;
  /** The change since the previous value, such as "{change} vs {x}". */
  changeVs: string;
}

interface ChartProps {
  data: ChartData;
  labels: ChartLabels;
  locale: string;
  height?: number;
  /** Receives the exported file. Its errors are passed to `onError`. */
  onExport: (file: Blob, name: string) => void | Promise<void>;
  /** Receives errors from creating or saving the exported file. */
  onError?: (error: unknown) => void;
  ref?: Ref<ChartHandle>;
  className?: string;
  /** The chart already fills a dialog, so it has no button to enlarge it. */
  expanded?: boolean;
}

const COLORS = 6;
/**
 * Colours repeat after six entries: index 0 and index 6 both get `--bw-chart-1`.
 */
const colorAt = (i: number) => `var(--bw-chart-${(i % COLORS) + 1})`;

/**
 * One row per label and one column per series. It gets the full data, so neither the zoom nor
 * hidden entries change the table.
 */
function DataTable({ data, locale }: { data: ChartData; locale: string }) {
  return (
    <div className="bw-table bw-table-full">
      <div className="bw-table-scroll bw-scroll">
        <table>
          <thead>
            <tr>
              <td />
              {data.series.map((each, i) => (
                <th key={i} scope="col" align="right">
                  {each.name}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {data.labels.map((label, i) => (
              <tr key={i}>
                <th scope="row">{label}</th>
                {data.series.map((each, s) => (
                  <td key={s} align="right">
                    {valueText(each.values[i], data.unit, locale)}
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </div>
  );
}

export function Chart(props: ChartProps) {
  const { data, labels, locale, height = 240, onExport, onError, ref, className, expanded } = props;
  const box = useRef<HTMLDivElement>(null);
  // Stays 0 until the box is measured, and nothing is drawn before that.
  const [width, setWidth] = useState(0);
  const [table, setTable] = useState(false);
  const [open, setOpen] = useState(false);
  // Indexes of the legend's entries: labels in a pie, series in any other chart.
  const [hidden, setHidden] = useState<ReadonlySet<number>>(new Set());
  // An index into the visible points, or into the visible parts of a pie.
  const [picked, setPicked] = useState<number | null>(null);
  // The first and the last visible label, both included, as indexes into the full data.
  const [zoom, setZoom] = useState<[number, number] | null>(null);

  // Measures before the browser paints, then follows every change of size. The box is there for
  // the table and the empty chart too, so observing it once is enough.
  useLayoutEffect(() => {
    const element = box.current;
    if (!element) return;
    const measure = () => setWidth(element.clientWidth);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  /** Calls `make` with the chart's drawing. If the table is shown instead, the chart is rendered only for this call. */
  const withDrawing = (make: (svg: SVGSVGElement) => Blob | Promise<Blob>) => {
    // An ordinary state change would render only later, and the query below would still find the
    // table instead of the drawing.
    if (table) flushSync(() => setTable(false));
    try {
      const svg = box.current?.querySelector('svg');
      if (!svg) throw new Error('There is nothing drawn');
      // The promise is not awaited here, so the table is back before an asynchronous `make` has
      // finished. Whatever `make` needs from the drawing while it is in the page, it must read
      // before its first `await`.
      return make(svg);
    } finally {
      if (table) flushSync(() => setTable(true));
    }
  };
  const exportAs = async (format: ChartFormat) => {
    try {
      // CSV comes from the full data and needs no drawing. The images show what is drawn, with the
      // current zoom and without hidden entries.
      const file =
        format === 'csv' ? dataBlob(data) : await withDrawing(format === 'svg' ? svgBlob : pngBlob);
      // Without `await`, a rejected promise from `onExport` would escape the `catch` below.
      await onExport(file, `${data.title || 'chart'}.${format}`);
    } catch (error) {
      onError?.(error);
    }
  };
  const toggleTable = () => setTable((shown) => !shown);
  // There is no dependency list, so the handle is renewed after each render. Otherwise its
  // `exportAs` would keep working with old data and an old `table`.
  useImperativeHandle(ref, () => ({ toggleTable, exportAs }));

  const pie = data.type === 'pie';
  // A zoom of [2, 5] shows four labels, 2 to 5. `slice` leaves out its end, hence the `to + 1`
  // below.
  const [from, to] = zoom ?? [0, data.labels.length - 1];
  const points = data.labels.slice(from, to + 1);
  // Colours are given before hidden entries are filtered out, so the remaining ones keep theirs
  // and still match the legend.
  const series = data.series
    .map((each, i) => ({ ...each, values: each.values.slice(from, to + 1), color: colorAt(i) }))
    .filter((_, i) => !hidden.has(i));
  // A pie shows only the first series; each label is a part.
  const parts = data.labels
    .map((label, i) => ({ label, value: Math.max(0, data.series[0]?.values[i] ?? 0), color: colorAt(i) }))
    .filter((_, i) => !hidden.has(i));
  // Includes the hidden entries, since their buttons bring them back.
  const legend = pie ? data.labels : data.series.map((each) => each.name);
  // Zeros count as values. A chart is empty only if it has no series or all its values are null.
  const empty = !data.series.some((each) => each.values.some((value) => value !== null));
  // The number of values that the arrow keys step through.
  const count = pie ? parts.length : points.length;

  const flip = (i: number) =>
    setHidden((last) => {
      const next = new Set(last);
      // `delete` returns false if the entry wasn't hidden, and only then it gets hidden.
      if (!next.delete(i)) next.add(i);
      // The last visible entry can't be hidden: an empty chart would look broken.
      return next.size === legend.length ? last : next;
    });

  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    // Other keys have no step. Without values, the remainder below would be NaN.
    if (step && count) {
      event.preventDefault();
      // The first press selects the first value with the right arrow and the last with the left.
      // After that the selection wraps: with 5 values, left from 0 gives (0 - 1 + 5) % 5 = 4.
      // Without adding `count`, the result would be -1.
      setPicked((at) => (at === null ? (step > 0 ? 0 : count - 1) : (at + step + count) % count));
    }
    if (event.key === 'Escape' && picked !== null) {
      event.preventDefault();
      // Escape is used up only while a value is selected. The next press goes on to the elements
      // around the chart.
      event.stopPropagation();
      setPicked(null);
    }
  };

  // Describes the change from the previous visible value: 80 to 100 gives "+25%" in English. The
  // first visible value has none before it, and a gap or a zero before it allows no share, so
  // these give null.
  const change = (values: readonly (number | null)[], at: number): string | null => {
    const [now, before] = [values[at], values[at - 1]];
    if (typeof now !== 'number' || typeof before !== 'number' || before === 0) return null;
    // Dividing by the absolute value keeps the sign right below zero: from -10 to -5 is 5 / 10, a
    // rise of 50%.
    const share = ((now - before) / Math.abs(before)).toLocaleString(locale, {
      style: 'percent',
      maximumFractionDigits: 1,
      signDisplay: 'exceptZero',
    });
    return labels.changeVs.replace('{change}', share).replace('{x}', points[at - 1] ?? '');
  };

  // The plot and the dialog need a name even if the data has no title.
  const title = data.title || labels.export;
  return (
    <figure className={cx('bw-chart', className)} aria-label={data.title || undefined}>
      <figcaption className="bw-chart-head">
        <span className="bw-chart-title">{data.title}</span>
        {zoom && (
          <Button size="sm" variant="ghost" onClick={() => setZoom(null)}>
            {labels.resetZoom}
          </Button>
        )}
        <IconButton
          size="sm"
          icon={table ? 'chart' : 'table'}
          label={table ? labels.showChart : labels.showTable}
          onClick={toggleTable}
        />
        <Menu align="end" trigger={<IconButton size="sm" icon="download" label={labels.export} />}>
          <MenuItem onSelect={() => void exportAs('png')}>{labels.exportPng}</MenuItem>
          <MenuItem onSelect={() => void exportAs('svg')}>{labels.exportSvg}</MenuItem>
          <MenuItem onSelect={() => void exportAs('csv')}>{labels.exportCsv}</MenuItem>
        </Menu>
        {!expanded && (
          <IconButton size="sm" icon="expand" label={labels.expand} onClick={() => setOpen(true)} />
        )}
      </figcaption>
      <div ref={box} className="bw-chart-box" style={table ? undefined : { minHeight: height }}>
        {table && <DataTable data={data} locale={locale} />}
        {empty && !table && <p className="bw-chart-empty">{labels.empty}</p>}
        {!table && !empty && width > 0 && (
          // biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms, this is a group of values
          <div
            role="group"
            className="bw-chart-plot"
            // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys move through the values
            tabIndex={0}
            aria-label={title}
            aria-description={labels.keyboardHint}
            data-escape={picked === null ? undefined : 'clears'}
            onKeyDown={onKeyDown}
            onBlur={() => setPicked(null)}
            onDoubleClick={() => setZoom(null)}
          >
            {pie ? (
              <Pie
                parts={parts}
                unit={data.unit}
                size={Math.min(height, width)}
                locale={locale}
                totalLabel={labels.total}
                picked={picked}
                onPick={setPicked}
              />
            ) : (
              <Plot
                data={data}
                labels={points}
                series={series}
                width={width}
                height={height}
                locale={locale}
                picked={picked}
                onPick={setPicked}
                onZoom={(a, b) => {
                  // `a` and `b` count from the first visible label. If labels 10 to 20 are
                  // visible, choosing 2 to 5 zooms to 12 to 15.
                  setZoom([from + a, from + b]);
                  // The selected index belongs to the old range, and would point to another label
                  // in the new one.
                  setPicked(null);
                }}
              />
            )}
            <div
              className="bw-chart-tip"
              role="status"
              data-shown={picked !== null || undefined}
              // Shows the tooltip on the other side of the chart, so that it doesn't cover the selected value.
              data-side={picked !== null && picked >= count / 2 ? 'start' : undefined}
            >
              {picked !== null && !pie && (
                <>
                  <strong>{points[picked]}</strong>
                  {series.map((each, i) => (
                    <span key={i}>
                      <i style={{ background: each.color }} />
                      {each.name} <b>{valueText(each.values[picked], data.unit, locale)}</b>
                      {series.length === 1 && <small>{change(each.values, picked)}</small>}
                    </span>
                  ))}
                </>
              )}
              {picked !== null && pie && (
                <span className="bw-sr">
                  {parts[picked]?.label} {valueText(parts[picked]?.value, data.unit, locale)}
                </span>
              )}
            </div>
          </div>
        )}
      </div>
      {!table && legend.length > 1 && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms
        <div role="group" className="bw-chart-legend" aria-label={labels.legend}>
          {legend.map((name, i) => (
            <button key={i} type="button" aria-pressed={!hidden.has(i)} onClick={() => flip(i)}>
              <i style={{ background: colorAt(i) }} />
              {name}
            </button>
          ))}
        </div>
      )}
      {open && (
        <Dialog title={title} size="xl" quietFocus onClose={() => setOpen(false)}>
          <Chart
            {...props}
            expanded
            ref={undefined}
            height={Math.max(320, Math.min(560, innerHeight - 260))}
          />
        </Dialog>
      )}
    </figure>
  );
}
