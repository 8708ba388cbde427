/** Agents send numbers as numbers or as text; NaN for anything else. */
export function numberOf(value: unknown): number {
  if (typeof value === 'string' && value.trim()) return Number(value);
  return typeof value === 'number' ? value : Number.NaN;
}

/** The trimmed text, or empty. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');
