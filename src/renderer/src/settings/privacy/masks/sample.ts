/** One value of an example event. */
interface SampleRow {
  path: string;
  /** The path with `[*]` instead of the indices, as masks name it. */
  starPath: string;
  value: unknown;
}

function flattenSample(value: unknown, path = '', starPath = ''): SampleRow[] {
  if (Array.isArray(value)) {
    return value.flatMap((item, at) => flattenSample(item, `${path}[${at}]`, `${starPath}[*]`));
  }
  if (typeof value === 'object' && value !== null) {
    const dot = path && '.';
    return Object.entries(value).flatMap(([key, item]) =>
      flattenSample(item, `${path}${dot}${key}`, `${starPath}${dot}${key}`),
    );
  }
  return path ? [{ path, starPath, value }] : [];
}

export const pathIndexSuffix = (path: string): string => {
  const at = /\[(\d+)\]$/.exec(path);
  return at ? ` ${Number(at[1]) + 1}` : '';
};

export function sampleValueText(value: unknown): string {
  if (value === null || value === undefined) return '–';
  return typeof value === 'string' ? value : JSON.stringify(value);
}

/** Lists the values of an event as an agent receives it, each with the original value. */
export function compareSamples(original: unknown, payload: unknown) {
  const before = new Map(flattenSample(original).map((row) => [row.path, row.value]));
  return flattenSample(payload).map((row) => ({
    ...row,
    before: before.get(row.path),
    changed: JSON.stringify(row.value) !== JSON.stringify(before.get(row.path)),
  }));
}
