/** Returns a function that calls `act` after the delay. Further calls during the delay have no effect. */
export function coalesced(delayMs: number, act: () => unknown): () => void {
  let pending = false;
  return () => {
    if (pending) return;
    pending = true;
    setTimeout(() => {
      pending = false;
      act();
    }, delayMs);
  };
}
