/** Reads a number from an agent, which may send it as text. Returns NaN for anything else. */
export function numberOf(value: unknown): number {
  if (typeof value === 'string' && value.trim()) return Number(value);
  return typeof value === 'number' ? value : Number.NaN;
}

/** Returns the trimmed text, or an empty one if the value is no text. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');
