/*
 * Draws bar, line and area charts over one value axis. The ticks come from the series passed in
 * and fix the scale; the left margin, the slot of each label and the functions `x` and `y` follow
 * from them and place the marks. In the other direction, the pointer's position becomes a label
 * index that goes to `onPick`, or to `onZoom` as a range after a drag. The parent keeps the
 * selection, while the drag in progress is state here. Stacked sums build up during rendering, so
 * the order of the series matters.
 */
import { type PointerEvent, useRef, useState } from 'react';
import type { ChartData, ChartSeries } from './data';
import { axisText, extent, niceTicks } from './scale';

interface ShownSeries extends ChartSeries {
  color: string;
}

interface PlotProps {
  data: ChartData;
  labels: readonly string[];
  series: readonly ShownSeries[];
  width: number;
  height: number;
  locale: string;
  picked: number | null;
  onPick: (index: number | null) => void;
  /** Receives the indexes of the first and the last label to zoom to. */
  onZoom: (from: number, to: number) => void;
}

const PAD = { top: 10, right: 8, bottom: 24, left: 8 };
/**
 * Estimated width of one character, used to reserve room for texts without measuring them.
 */
const DIGIT = 6.6;

const path = (points: [number, number][]) => points.map(([x, y], i) => `${i ? 'L' : 'M'}${x} ${y}`).join('');

/** Splits the values into runs of neighbouring points: a missing value interrupts the line, it isn't zero. */
function runsOf(values: readonly (number | null)[], at: (value: number, i: number) => [number, number]) {
  // The values 3, null, 5, 6 give a run of one point and a run of two. Nulls at the ends or next
  // to each other leave empty runs, which the filter at the end drops.
  const runs: [number, number][][] = [[]];
  values.forEach((value, i) => {
    if (value === null) runs.push([]);
    else runs.at(-1)?.push(at(value, i));
  });
  return runs.filter((run) => run.length);
}

export function Plot({ data, labels, series, width, height, locale, picked, onPick, onZoom }: PlotProps) {
  // The label where the drag began and the one it has reached, or null without a drag. The second
  // is smaller when dragging to the left.
  const [drag, setDrag] = useState<[number, number] | null>(null);
  const svg = useRef<SVGSVGElement>(null);
  const { type, unit } = data;
  const bars = type === 'bar';
  const stacked = data.stacked && type !== 'line';
  const ticks = niceTicks(...extent({ type, stacked, series: [...series] }));
  const tickTexts = ticks.map((tick) => axisText(tick, unit, locale));
  // The margin fits the longest tick text: 4 characters need 8 + 26.4 + 6 = 40.4.
  const left = PAD.left + Math.max(...tickTexts.map((text) => text.length)) * DIGIT + 6;
  const inner = { width: Math.max(1, width - left - PAD.right), height: height - PAD.top - PAD.bottom };
  // `niceTicks` includes zero and spans at least one step, so `high - low` isn't zero when `y`
  // divides by it.
  const [low, high] = [ticks[0] ?? 0, ticks.at(-1) ?? 1];
  const y = (value: number) => PAD.top + inner.height * (1 - (value - low) / (high - low));
  const slot = inner.width / Math.max(1, labels.length);
  const x = (i: number) => left + slot * (i + 0.5);

  // Inverse of `x`: finds the slot under the pointer. Positions over the axis texts or beyond the
  // last slot are clamped to the nearest label.
  const indexAt = (event: PointerEvent) => {
    const box = svg.current?.getBoundingClientRect();
    const at = Math.floor((event.clientX - (box?.left ?? 0) - left) / slot);
    return Math.max(0, Math.min(labels.length - 1, at));
  };

  // Labels are skipped where they would overlap.
  const longest = Math.max(1, ...labels.map((label) => Math.min(label.length, 14)));
  // With slots 20 wide and a longest label of 8 characters, (52.8 + 10) / 20 rounds up to 4, so
  // every fourth label is shown.
  const every = Math.max(1, Math.ceil((longest * DIGIT + 10) / slot));
  // Running sums per label, apart for positive and negative values. They must start at zero in
  // each render, because the series below add to them.
  const base = labels.map(() => ({ up: 0, down: 0 }));

  // Bars side by side share 70% of the slot: two series in a slot of 100 get 35 each. Stacked bars
  // use that width alone.
  const barWidth = Math.min(42, (slot * 0.7) / (stacked ? 1 : Math.max(1, series.length)));
  return (
    <svg
      ref={svg}
      width={width}
      height={height}
      aria-hidden
      onPointerMove={(event) => {
        const at = indexAt(event);
        onPick(at);
        if (drag) setDrag([drag[0], at]);
      }}
      onPointerLeave={() => drag || onPick(null)}
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        // Keeps the pointer's events coming here when the drag leaves the drawing, so that
        // releasing the button outside still ends it.
        event.currentTarget.setPointerCapture(event.pointerId);
        setDrag([indexAt(event), indexAt(event)]);
      }}
      onPointerUp={() => {
        // Sorted, since a drag may run to the left. A click or a drag within one label doesn't
        // zoom.
        if (drag && drag[0] !== drag[1]) onZoom(Math.min(...drag), Math.max(...drag));
        setDrag(null);
      }}
    >
      {ticks.map((tick, i) => (
        <g key={tick}>
          <line
            className={tick === 0 ? 'bw-chart-zero' : 'bw-chart-grid'}
            x1={left}
            x2={width - PAD.right}
            y1={y(tick)}
            y2={y(tick)}
          />
          <text className="bw-chart-text" x={left - 8} y={y(tick) + 4} textAnchor="end">
            {tickTexts[i]}
          </text>
        </g>
      ))}
      {labels.map(
        (label, i) =>
          i % every === 0 && (
            <text key={i} className="bw-chart-text" x={x(i)} y={height - 6} textAnchor="middle">
              {label.length > 14 ? `${label.slice(0, 13)}…` : label}
            </text>
          ),
      )}
      {drag && drag[0] !== drag[1] && (
        <rect
          className="bw-chart-drag"
          x={left + slot * Math.min(...drag)}
          y={PAD.top}
          width={slot * (Math.abs(drag[1] - drag[0]) + 1)}
          height={inner.height}
        />
      )}
      {picked !== null && (
        <rect
          className="bw-chart-pick"
          x={left + slot * picked}
          y={PAD.top}
          width={slot}
          height={inner.height}
          rx={4}
        />
      )}
      {series.map((each, s) => {
        // Each stacked series starts where the previous ones end, separately for positive and negative values.
        const from = each.values.map((value, i) => {
          // Stacked values 3, -2 and 4 at one label start at 0, 0 and 3, which leaves `up` at 7
          // and `down` at -2.
          const column = base[i];
          if (!stacked || !column || value === null) return 0;
          const start = value < 0 ? column.down : column.up;
          if (value < 0) column.down += value;
          else column.up += value;
          return start;
        });
        if (bars)
          return (
            <g key={each.name + s} style={{ fill: each.color }}>
              {each.values.map((value, i) => {
                if (value === null) return null;
                const [a, b] = [y(from[i] ?? 0), y((from[i] ?? 0) + value)];
                // Centres the group on the label: two bars 35 wide start at -35 and 0.
                const offset = stacked ? -barWidth / 2 : (s - series.length / 2) * barWidth;
                const gap = stacked || series.length === 1 ? 0 : 1;
                return (
                  <rect
                    key={i}
                    x={x(i) + offset + gap}
                    y={Math.min(a, b)}
                    width={Math.max(1, barWidth - 2 * gap)}
                    height={Math.max(1, Math.abs(a - b))}
                    rx={Math.min(3, barWidth / 4)}
                  />
                );
              })}
            </g>
          );
        const at = (value: number, i: number): [number, number] => [x(i), y((from[i] ?? 0) + value)];
        const runs = runsOf(each.values, at);
        const pickedValue = picked === null ? null : each.values[picked];
        // No dot where the series has no value at the selected label.
        const dot = picked !== null && typeof pickedValue === 'number' ? at(pickedValue, picked) : null;
        return (
          <g key={each.name + s} style={{ stroke: each.color, fill: each.color }}>
            {type === 'area' &&
              runs.map((run, i) => {
                // The lower edge of the area, from the last point back to the first so that the
                // outline closes without crossing itself. Runs keep just coordinates, so the
                // label's index is recovered from the x position; rounding removes floating-point
                // errors. Without stacking this edge is the zero line.
                const floor = run
                  .map(([px]): [number, number] => [px, y(from[Math.round((px - left) / slot - 0.5)] ?? 0)])
                  .reverse();
                return <path key={i} className="bw-chart-area" d={`${path([...run, ...floor])}Z`} />;
              })}
            {runs.map((run, i) =>
              run.length === 1 ? (
                <circle key={i} cx={run[0]?.[0]} cy={run[0]?.[1]} r={2.5} />
              ) : (
                <path key={i} className="bw-chart-line" d={path(run)} />
              ),
            )}
            {dot && <circle className="bw-chart-dot" cx={dot[0]} cy={dot[1]} r={4} />}
          </g>
        );
      })}
    </svg>
  );
}
