import { serviceNow } from '@shared/service-clock';

const LASTS_MS = 20_000;

export interface SecretRequest {
  request_id: string;
  /** The public key that encrypts the answer, so that only the call that waits for it can read it. */
  key: string;
  op: string;
  params: Record<string, unknown>;
  /** The deadline in milliseconds since 1970. */
  expires: number;
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
const recordOf = (value: unknown) =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : {};

/** Returns null if the request has no valid id or no key, because it can't be answered then. */
export function parseRequest(data: unknown): SecretRequest | null {
  const { request_id, key, op, params, expires_at } = recordOf(data);
  if (!/^[\da-f-]{36}$/i.test(textOf(request_id)) || !textOf(key)) return null;
  return {
    request_id: textOf(request_id),
    key: textOf(key),
    op: textOf(op),
    params: recordOf(params),
    expires: typeof expires_at === 'number' ? expires_at * 1000 : serviceNow() + LASTS_MS,
  };
}
