const CALL_TIMEOUT_MS = 60_000;
const LONGEST_ID = 100;

export interface McpRequest {
  request_id: string;
  server_id: string;
  tool: string;
  arguments: Record<string, unknown>;
  /** The deadline in milliseconds since 1970; null if there is none. */
  expires_at: number | null;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

function deadlineOf(value: unknown): number | null {
  const time = typeof value === 'string' ? Date.parse(value) : value;
  if (typeof time !== 'number' || !Number.isFinite(time)) return null;
  // The service may send seconds. Read as milliseconds, they would be a date in January 1970.
  return typeof value === 'number' && time < 1e12 ? time * 1000 : time;
}

/** Returns null if the request has no valid id, because it can't be answered then. */
export function parseRequest(data: unknown): McpRequest | null {
  if (!isRecord(data)) return null;
  const id = textOf(data.request_id).trim();
  if (!id || id.length > LONGEST_ID) return null;
  return {
    request_id: id,
    server_id: textOf(data.server_id),
    tool: textOf(data.tool),
    arguments: isRecord(data.arguments) ? data.arguments : {},
    expires_at: deadlineOf(data.expires_at),
  };
}

/** Returns how many milliseconds the call may still take. */
export const callBudget = ({ expires_at }: McpRequest, now: number): number =>
  expires_at === null ? CALL_TIMEOUT_MS : Math.min(CALL_TIMEOUT_MS, Math.max(0, expires_at - now));
