import { serviceNow } from '@shared/service-clock';
import { z } from 'zod';
import type { ToolRequest } from '../requests';

const SEEN_MS = 600_000;
const LATE_MS = 2000;

const text = z.string().optional().catch(undefined);
const time = z.number().optional().catch(undefined);

/** An invalid optional field is dropped, not the whole request. */
const shape = z.looseObject({
  tool_use_id: z.string(),
  tool: z.string(),
  agent: z.object({ id: text, name: text, os_access: text }).optional().catch(undefined),
  run_id: text,
  session_id: text,
  expires_at: time,
  deadline: time,
});

/** Returns the request, or null if it is invalid. */
export const requestOf = (data: unknown): ToolRequest | null => shape.safeParse(data).data ?? null;

/** Recognises requests that arrive twice, as by socket and by polling. */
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

/** Whether the service no longer waits for this request to start. */
export const isExpired = ({ expires_at: end }: ToolRequest): boolean =>
  typeof end === 'number' && serviceNow() - end * 1000 > LATE_MS;
