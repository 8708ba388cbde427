let last: Promise<unknown> = Promise.resolve();

/** One after the other, so that 1Password never asks the person twice at once. */
export function serial<T>(task: () => Promise<T>): Promise<T> {
  const done = last.then(task);
  last = done.catch(() => {});
  return done;
}
