type Closable = { close: () => void };

const MAX_SHOWN = 200;

/**
 * The visible notifications by conversation or message. Holding them here also keeps them clickable: a click on a
 * notification that was garbage-collected does nothing.
 */
export class ShownNotifications<Shown extends Closable> {
  readonly #places = new Map<string, Set<Shown>>();
  // Notifications without a conversation can't be closed one by one, but must stay clickable too.
  readonly #placeless = new Set<Shown>();

  remember(key: string | undefined, shown: Shown): void {
    if (!key) {
      this.#keepPlaceless(shown);
      return;
    }
    let place = this.#places.get(key);
    if (!place) {
      if (this.#places.size >= MAX_SHOWN) this.#dropOldest();
      place = new Set();
      this.#places.set(key, place);
    }
    place.add(shown);
  }

  forget(key: string | undefined, shown: Shown): void {
    this.#placeless.delete(shown);
    const place = key ? this.#places.get(key) : undefined;
    place?.delete(shown);
    if (key && place?.size === 0) this.#places.delete(key);
  }

  /** Closes the notifications of these conversations or messages. Returns how many were closed. */
  clear(keys: readonly string[]): number {
    let closed = 0;
    for (const key of keys) {
      const place = this.#places.get(key);
      this.#places.delete(key);
      closed += closeAll(place ?? []);
    }
    return closed;
  }

  clearAll(): void {
    this.clear([...this.#places.keys()]);
    const rest = [...this.#placeless];
    this.#placeless.clear();
    closeAll(rest);
  }

  #dropOldest(): void {
    const [key, place] = this.#places.entries().next().value!;
    this.#places.delete(key);
    // The notifications of the dropped conversation stay on screen, so they must stay clickable.
    for (const shown of place) this.#keepPlaceless(shown);
  }

  #keepPlaceless(shown: Shown): void {
    this.#placeless.add(shown);
    // Limited, because not every system reports that a notification is gone.
    if (this.#placeless.size > MAX_SHOWN) this.#placeless.delete(this.#placeless.values().next().value!);
  }
}

function closeAll(notifications: Iterable<Closable>): number {
  let closed = 0;
  for (const shown of notifications) {
    try {
      shown.close();
      closed++;
    } catch {
      // The notification is already gone.
    }
  }
  return closed;
}
