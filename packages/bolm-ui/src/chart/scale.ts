import type { ChartData } from './data';

/** Returns ticks that cover the values and zero, in round steps (1, 2, 2.5 or 5 times a power of ten). */
export function niceTicks(low: number, high: number, wanted = 4): number[] {
  const min = Math.min(0, low);
  const max = Math.max(0, high) === min ? min + 1 : Math.max(0, high);
  const rough = (max - min) / wanted;
  const power = 10 ** Math.floor(Math.log10(rough));
  const step = power * ([1, 2, 2.5, 5, 10].find((each) => each * power >= rough) ?? 10);
  const first = Math.floor(min / step);
  const last = Math.ceil(max / step);
  // Multiplied, because repeated addition would accumulate rounding errors.
  return Array.from({ length: last - first + 1 }, (_, i) => Number(((first + i) * step).toPrecision(12)));
}

/** Returns the lowest and the highest value to draw. Stacked values are added up per label. */
export function extent({
  series,
  stacked,
  type,
}: Pick<ChartData, 'series' | 'stacked' | 'type'>): [number, number] {
  const values = series.flatMap((each) => each.values.filter((value) => value !== null));
  if (!stacked || type === 'line') return [Math.min(0, ...values), Math.max(0, ...values)];
  const sums = (series[0]?.values ?? []).map((_, i) => {
    const column = series.map((each) => each.values[i] ?? 0);
    const sum = (sign: number) => column.reduce((all, value) => all + (value * sign > 0 ? value : 0), 0);
    return [sum(-1), sum(1)] as const;
  });
  return [Math.min(0, ...sums.map(([low]) => low)), Math.max(0, ...sums.map(([, high]) => high))];
}

const compact = (value: number, locale: string) =>
  value.toLocaleString(locale, {
    notation: Math.abs(value) >= 10_000 ? 'compact' : 'standard',
    maximumFractionDigits: 2,
  });

export const axisText = (value: number, unit: string, locale: string): string =>
  unit === '%' ? `${compact(value, locale)} %` : compact(value, locale);

export const valueText = (value: number | null | undefined, unit: string, locale: string): string =>
  value === null || value === undefined
    ? '–'
    : `${value.toLocaleString(locale, { maximumFractionDigits: 2 })}${unit ? `\u00a0${unit}` : ''}`;
