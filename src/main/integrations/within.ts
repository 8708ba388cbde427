/** The longest possible delay of a timer. With a longer one, it would fire immediately. */
const LONGEST_TIMER_MS = 2 ** 31 - 1;

const timeoutError = (): Error => Object.assign(new Error('timeout'), { code: 'timeout' });

/** Rejects with the code `timeout` if the work takes longer than `ms`. The work itself continues. */
export async function within<T>(ms: number, work: Promise<T>): Promise<T> {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(timeoutError()), Math.min(Math.max(1, ms), LONGEST_TIMER_MS));
  });
  return Promise.race([work, limit]).finally(() => clearTimeout(timer));
}
