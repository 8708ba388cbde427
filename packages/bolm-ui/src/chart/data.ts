import { recordOf, textOrNumber as text } from '../fields';

type ChartType = 'bar' | 'line' | 'area' | 'pie';

export interface ChartSeries {
  name: string;
  /** One value per label; null where there is none. */
  values: (number | null)[];
}

export interface ChartData {
  id: string;
  type: ChartType;
  title: string;
  /** Shown after each value: €, %, h. */
  unit: string;
  labels: string[];
  series: ChartSeries[];
  stacked: boolean;
}

const MAX_POINTS = 500;
const MAX_SERIES = 12;
const TYPES: readonly ChartType[] = ['bar', 'line', 'area', 'pie'];

const number = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : null);

/** Reads a message's chart. Returns null if it can't be drawn. */
export function parseChart(value: unknown): ChartData | null {
  const raw = recordOf(value);
  if (!Array.isArray(raw.labels) || !Array.isArray(raw.series)) return null;
  const type = TYPES.find((each) => each === raw.type);
  const labels = raw.labels.slice(0, MAX_POINTS).map(text);
  if (!type) return null;
  const series = raw.series.slice(0, MAX_SERIES).flatMap((each): ChartSeries[] => {
    const { name, values } = recordOf(each);
    if (!Array.isArray(values)) return [];
    return [{ name: text(name), values: labels.map((_, i) => number(values[i])) }];
  });
  return {
    id: text(raw.id),
    type,
    title: text(raw.title),
    unit: text(raw.unit),
    labels,
    series,
    stacked: raw.stacked === true,
  };
}

/** Returns whether a message's text is empty or only repeats the chart's title. */
export const isCoveredByChart = (content: string, data: ChartData): boolean => {
  const bare = (words: string) =>
    words
      .replace(/[\s*_#.:]+/g, ' ')
      .trim()
      .toLowerCase();
  return !bare(content) || bare(content) === bare(data.title);
};
