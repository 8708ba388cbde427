import { net } from 'electron';

const TIMEOUT_MS = 15_000;

export type Method = 'GET' | 'POST';

type Answer =
  | { ok: true; body: unknown }
  /** The token is no longer valid. */
  | { ok: false; refused: 'token' }
  /** The account's e-mail address has to be confirmed first. */
  | { ok: false; refused: 'email'; message: string | null }
  | { ok: false; error: string };

/** Sends a request with the person's token. Redirects count as failures, so that no other server gets the token. */
export async function callService(
  address: string,
  path: string,
  token: string,
  method: Method,
  body?: object,
): Promise<Answer> {
  let response: Response;
  try {
    response = await net.fetch(address + path, {
      method,
      headers: { Authorization: `Bearer ${token}`, ...(body && { 'Content-Type': 'application/json' }) },
      body: body && JSON.stringify(body),
      redirect: 'error',
      credentials: 'omit',
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
  } catch (error) {
    return { ok: false, error: error instanceof Error ? error.message : String(error) };
  }
  if (response.ok) return { ok: true, body: await response.json() };
  if (response.status === 401) return { ok: false, refused: 'token' };
  if (response.status === 403) {
    const refusal = (await response.json().catch(() => null)) as Refusal | null;
    const { code, message } = typeof refusal?.detail === 'object' ? (refusal.detail ?? {}) : {};
    if (code === 'email_unverified' || refusal?.error === 'email_unverified')
      return { ok: false, refused: 'email', message: typeof message === 'string' ? message : null };
  }
  return { ok: false, error: `${method} ${path}: HTTP ${response.status}` };
}

interface Refusal {
  detail?: { code?: unknown; message?: unknown } | string | null;
  error?: unknown;
}
