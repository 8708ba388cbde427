let aheadMs = 0;

/** How far this computer's clock is ahead of the service's. */
export const clockAhead = (): number => aheadMs;

export function setClockAhead(ms: number): void {
  aheadMs = ms;
}

/** Now, by the service's clock: what it has dated is compared with this, as this computer's may be wrong. */
export const serviceNow = (): number => Date.now() - aheadMs;
