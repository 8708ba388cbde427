/** The closed island's mascots, in points: its page draws them, and the application process finds them room. */

/** The others are only counted. */
export const MOST_CATS = 3;

/** One beside the notch while nobody works. */
export const IDLE_WIDTH = 46;

export const stackWidth = (count: number, more: number): number =>
  10 + 22 * count + 6 * Math.max(0, count - 1) + (more > 0 ? 30 : 0) + 12;
