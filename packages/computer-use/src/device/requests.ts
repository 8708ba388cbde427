import type { ToolRequest } from '../requests';

const SEEN_MS = 600_000;
const LATE_MS = 2000;

/** Null for what is no request at all. */
export function requestOf(data: unknown): ToolRequest | null {
  const request = data as ToolRequest | null;
  return typeof request?.tool_use_id === 'string' && typeof request.tool === 'string' ? request : null;
}

/** Socket and polling may both deliver a request: only the first time counts. */
export class SeenRequests {
  readonly #times = new Map<string, number>();

  isNew(id: string): boolean {
    const now = Date.now();
    for (const [seen, time] of this.#times) if (now - time > SEEN_MS) this.#times.delete(seen);
    if (this.#times.has(id)) return false;
    this.#times.set(id, now);
    return true;
  }
}

/** The service has given up on it. */
export const isExpired = ({ expires_at: end }: ToolRequest): boolean =>
  typeof end === 'number' && Date.now() - end * 1000 > LATE_MS;
