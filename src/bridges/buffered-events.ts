const MOST_WAITING = 10;

/**
 * Passes items to every callback, and keeps them while there is none, because links often arrive while the page is
 * starting. Kept items are delivered one turn of the event loop after the first subscription, so that all callbacks
 * that the page registers at its start receive them.
 */
export class BufferedEvents<Item extends readonly unknown[]> {
  private waiting: Item[] = [];
  private readonly callbacks = new Set<{ call: (...item: Item) => void }>();

  push(item: Item): void {
    // If other items are still waiting, this one queues behind them to keep the order.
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
