/** A call that acts after the delay; those that come meanwhile are answered by the same act. */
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
