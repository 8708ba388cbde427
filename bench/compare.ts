/** Takes one measurement and returns it in ms. */
export type Measure = () => number | Promise<number>;

interface Comparison {
  name: string;
  ours: Measure;
  peer: Measure;
  ourName?: string;
  peerName: string;
  rounds?: number;
}

const median = (values: number[]): number => {
  const sorted = values.toSorted((a, b) => a - b);
  const middle = sorted.length >> 1;
  return sorted.length % 2
    ? (sorted[middle] as number)
    : ((sorted[middle - 1] as number) + (sorted[middle] as number)) / 2;
};

/** Returns the range of the middle half of the values. */
const spread = (values: number[]): string => {
  const sorted = values.toSorted((a, b) => a - b);
  const at = (part: number) => (sorted[Math.round((sorted.length - 1) * part)] as number).toFixed(1);
  return `${at(0.25)} to ${at(0.75)}`;
};

/** Returns a function that measures how long `work` takes. */
export const timed =
  (work: () => unknown): Measure =>
  async () => {
    const start = performance.now();
    await work();
    return performance.now() - start;
  };

/**
 * Measures `ours` and `peer` alternately in one process, so that a busy moment of the machine affects both. The first
 * round is a warm-up. A ratio below 1 means that `ours` is faster.
 */
export async function compare(comparison: Comparison): Promise<void> {
  const { name, ours, peer, ourName = 'ours', peerName, rounds = 15 } = comparison;
  const times: { ours: number[]; peer: number[] } = { ours: [], peer: [] };
  for (let round = 0; round <= rounds; round += 1) {
    const order = round % 2 ? (['ours', 'peer'] as const) : (['peer', 'ours'] as const);
    for (const side of order) {
      const time = await (side === 'ours' ? ours : peer)();
      if (round > 0) times[side].push(time);
    }
  }
  const [own, other] = [median(times.ours), median(times.peer)];
  const ratio = (own / other).toFixed(2);
  console.info(
    `${name}\n  ${ourName} ${own.toFixed(1)} ms (${spread(times.ours)}), ${peerName} ${other.toFixed(1)} ms (${spread(times.peer)}), ratio ${ratio}, ${rounds} rounds`,
  );
}
