import { serviceNow } from '@shared/service-clock';
import { z } from 'zod';
import type { ToolRequest } from '../requests';

const SEEN_MS = 600_000;
const LATE_MS = 2000;

const text = z.string().optional().catch(undefined);
const time = z.number().optional().catch(undefined);

/** An odd value costs itself: whoever works here is shown with it, beside Stop. */
const shape = z.looseObject({
  tool_use_id: z.string(),
  tool: z.string(),
  agent: z.object({ id: text, name: text, os_access: text }).optional().catch(undefined),
  run_id: text,
  session_id: text,
  expires_at: time,
  deadline: time,
});

/** Null for what is no request at all. */
export const requestOf = (data: unknown): ToolRequest | null => shape.safeParse(data).data ?? null;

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
  typeof end === 'number' && serviceNow() - end * 1000 > LATE_MS;
