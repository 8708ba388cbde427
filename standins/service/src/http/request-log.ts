/**
 * Turns each request into a stored record and a printed line. `add` passes the URL through
 * `shownPath` and the raw body through `shownBody`; both replace the values of keys that match one
 * shared pattern, and two headers are replaced by name. The record and the line share the same
 * processed path, and the record list has a fixed maximum length.
 */
interface RequestRecord {
  at: string;
  method: string;
  path: string;
  headers: Record<string, string>;
  body: unknown;
  status: number;
  ms: number;
}

const HIDDEN = '•••';
/**
 * Unanchored words match anywhere in a key and in any case, so `access_token` is hidden. `^code$`
 * matches only the whole key, so `zip_code` stays readable.
 */
const SECRET_KEY = /password|token|secret|^code$|verifier|auth_json|header_value|^sig$|^cc$|ticket/i;
const KEPT = 500;

function withoutSecrets(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutSecrets);
  if (!value || typeof value !== 'object') return value;
  // A matching key hides its whole value, even an object or array; other values are searched
  // further down.
  return Object.fromEntries(
    Object.entries(value).map(([key, inner]) => [key, SECRET_KEY.test(key) ? HIDDEN : withoutSecrets(inner)]),
  );
}

/** Returns the path without the values of secret query parameters. */
function shownPath(url: string): string {
  const [path = '', query] = url.split('?', 2);
  if (!query) return path;
  const parts = query.split('&').map((part) => {
    const name = part.split('=', 1)[0] ?? '';
    return SECRET_KEY.test(name) ? `${name}=${HIDDEN}` : part;
  });
  return `${path}?${parts.join('&')}`;
}

function shownBody(raw: Buffer, type: string): unknown {
  if (!raw.length) return null;
  if (!type.includes('json')) return `${raw.length} bytes`;
  try {
    return withoutSecrets(JSON.parse(raw.toString('utf8')));
  } catch {
    return `${raw.length} bytes, not JSON`;
  }
}

/** Keeps the latest requests for tests, and prints a line for each. Neither contains secrets. */
export class RequestLog {
  readonly requests: RequestRecord[] = [];

  constructor(private readonly print: (line: string) => void) {}

  add(
    entry: { method: string; url: string; headers: NodeJS.Dict<string | string[]>; raw: Buffer },
    status: number,
    ms: number,
    who: string,
  ) {
    const path = shownPath(entry.url);
    const headers = Object.fromEntries(
      Object.entries(entry.headers).map(([name, value]) => [
        name,
        name === 'authorization' || name === 'cookie' ? HIDDEN : String(value),
      ]),
    );
    const body = shownBody(entry.raw, headers['content-type'] ?? '');
    this.requests.push({
      at: new Date().toISOString(),
      method: entry.method,
      path,
      headers,
      body,
      status,
      ms,
    });
    // Each call adds one record, so removing one is enough to stay at 500. The oldest goes first.
    if (this.requests.length > KEPT) this.requests.shift();
    this.print(`${entry.method} ${path} ${status || 'dropped'} ${ms} ms${who ? ` ${who}` : ''}`);
  }
}
