/** Timers that are set for longer end at once. */
const LONGEST_TIMER_MS = 2 ** 31 - 1;

const timeoutError = (): Error => Object.assign(new Error('timeout'), { code: 'timeout' });

/** Fails with the code `timeout`; the work itself goes on. */
export async function within<T>(ms: number, work: Promise<T>): Promise<T> {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(timeoutError()), Math.min(Math.max(1, ms), LONGEST_TIMER_MS));
  });
  return Promise.race([work, limit]).finally(() => clearTimeout(timer));
}
