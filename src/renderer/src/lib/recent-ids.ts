/** Remembers a limited number of ids, and drops the oldest. */
export class RecentIds {
  private readonly ids = new Set<string>();

  constructor(private readonly limit = 1000) {}

  has = (id: string) => this.ids.has(id);

  /** Adds an id. Returns false if it was already known. */
  add(id: string): boolean {
    if (this.ids.has(id)) return false;
    const [oldest] = this.ids;
    if (oldest !== undefined && this.ids.size >= this.limit) this.ids.delete(oldest);
    this.ids.add(id);
    return true;
  }
}
