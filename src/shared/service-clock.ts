let aheadMs = 0;

/** Returns how many ms this computer's clock is ahead of the service's. */
export const clockAhead = (): number => aheadMs;

export function setClockAhead(ms: number): void {
  aheadMs = ms;
}

/** Returns the time by the service's clock. Compare the service's dates with it: this computer's clock may be wrong. */
export const serviceNow = (): number => Date.now() - aheadMs;
