const WINDOW_MS = 60_000;

/** Start times of all agents' actions in the last minute, oldest first. Refused ones don't count. */
let started: number[] = [];

export function trackAction(): void {
  // Unlike the system's time, this clock is never set back.
  started.push(performance.now());
}

export function resetRateLimit(): void {
  started = [];
}

export function tooManyActions(most: number): boolean {
  const now = performance.now();
  started = started.filter((time) => now - time <= WINDOW_MS);
  return started.length >= most;
}
