/** A pause that doubles with every attempt in vain. */
export const backOff = (attempt: number, firstMs: number, longestMs: number): number =>
  Math.min(longestMs, firstMs * 2 ** attempt);
