/** Returns the delay before a retry. It doubles with every failed attempt. */
export const backOff = (attempt: number, firstMs: number, longestMs: number): number =>
  Math.min(longestMs, firstMs * 2 ** attempt);
