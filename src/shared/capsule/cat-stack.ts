/** Sizes of the mascots in the closed island, in points, for both the island's page and the application process. */

/** The maximum number of mascots. Further agents are shown only as a number. */
export const MOST_CATS = 3;

/** Width of the single mascot beside the notch while no agent works. */
export const IDLE_WIDTH = 46;

export const stackWidth = (count: number, more: number): number =>
  10 + 22 * count + 6 * Math.max(0, count - 1) + (more > 0 ? 30 : 0) + 12;
