let last: Promise<unknown> = Promise.resolve();

/** Runs tasks one after another, so that 1Password never asks the person two questions at the same time. */
export function serial<T>(task: () => Promise<T>): Promise<T> {
  const done = last.then(task);
  last = done.catch(() => {});
  return done;
}
