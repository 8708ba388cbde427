/** Remembers the ids it was given last; the oldest are forgotten. */
export class RecentIds {
  private readonly ids = new Set<string>();

  constructor(private readonly limit = 1000) {}

  has = (id: string) => this.ids.has(id);

  /** False when the id is known already. */
  add(id: string): boolean {
    if (this.ids.has(id)) return false;
    const [oldest] = this.ids;
    if (oldest !== undefined && this.ids.size >= this.limit) this.ids.delete(oldest);
    this.ids.add(id);
    return true;
  }
}
