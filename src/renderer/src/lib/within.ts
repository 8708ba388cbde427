/** Gives up what takes too long: its signal then fires, as it does with the one that is given. */
export async function within<Result>(
  ms: number,
  signal: AbortSignal,
  act: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const late = new AbortController();
  const timer = setTimeout(() => late.abort(), ms);
  return act(AbortSignal.any([signal, late.signal])).finally(() => clearTimeout(timer));
}
