const MOST_WAITING = 10;

/**
 * Hands what arrives to every callback, and keeps it while there is none: a link often comes while the page is
 * still starting. What waited is delivered one turn after the first subscription, so that all callbacks which
 * the page registers during its start receive it.
 */
export class WaitingLine<Item extends readonly unknown[]> {
  private waiting: Item[] = [];
  private readonly callbacks = new Set<{ call: (...item: Item) => void }>();

  arrive(item: Item): void {
    // Behind others that still wait, so that the order stays.
    if (this.callbacks.size > 0 && this.waiting.length === 0) this.deliver(item);
    else if (this.waiting.length < MOST_WAITING) this.waiting.push(item);
  }

  subscribe(call: (...item: Item) => void): () => void {
    const entry = { call };
    this.callbacks.add(entry);
    if (this.waiting.length > 0) setTimeout(() => this.release(), 0);
    return () => this.callbacks.delete(entry);
  }

  private release(): void {
    if (this.callbacks.size === 0) return;
    const taken = this.waiting;
    this.waiting = [];
    for (const item of taken) this.deliver(item);
  }

  private deliver(item: Item): void {
    for (const { call } of [...this.callbacks]) call(...item);
  }
}
