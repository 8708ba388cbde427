export const clamp = (value: number, low: number, high: number): number =>
  Math.min(high, Math.max(low, value));

export const easeOutBack = (t: number): number => 1 + 2.6 * (t - 1) ** 3 + 1.6 * (t - 1) ** 2;
export const easeOutCubic = (t: number): number => 1 - (1 - t) ** 3;

/** Returns a number in [0, 1) that depends only on the text, so that the layout is the same on every device. */
export function unitHash(text: string): number {
  let hash = 2166136261;
  for (let index = 0; index < text.length; index++) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 16777619);
  }
  return ((hash >>> 0) % 100000) / 100000;
}
