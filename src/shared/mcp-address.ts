/** Recognises what a person types or pastes to add an MCP server, and whether that server is local. */

type AddressScope = 'loopback' | 'private' | 'public';

/** `url`: the service reaches the server through this computer. `remote`: the service reaches it directly. */
type AddressKind = 'url' | 'remote';

export interface McpInputEntry {
  name: string;
  kind: AddressKind;
  url: string;
  headers?: Record<string, string>;
  /** Names of headers that can't be sent, because the name is invalid or the value is missing. */
  unusable?: string[];
}

type InputProblem = 'bad_json' | 'no_servers' | 'command' | 'bad_url' | 'http_public';

export type McpInputResult =
  | { kind: 'empty' }
  | { kind: 'json'; entries: McpInputEntry[] }
  | { kind: AddressKind; url: string }
  | { kind: 'invalid'; reason: InputProblem };

const LONGEST_NAME = 80;
const MOST_ENTRIES = 100;

/** Matches names that HTTP allows for a header. */
export const HEADER_KEY = /^[A-Za-z0-9!#$%&'*+\-.^_`|~]+$/;

const SCHEME = /^[a-z][a-z0-9+.-]*:\/\//i;
const LOCAL_HOST =
  /^(localhost|\[::1\]|(127\.|10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.)[\d.]+|[\w.-]+\.(local|localhost))(:\d+)?(\/\S*)?$/i;
const DOTTED_HOST = /^[\w-]+(\.[\w-]+)+(:\d+)?(\/\S*)?$/;

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const parseUrl = (text: string): URL | null => {
  try {
    return new URL(text);
  } catch {
    return null;
  }
};

function addressScope(host: string): AddressScope {
  const name = host.trim().toLowerCase().replace(/^\[/, '').replace(/\]$/, '').replace(/\.$/, '');
  const digits = /^(\d+)\.(\d+)\.\d+\.\d+$/.exec(name);
  if (name === 'localhost' || name.endsWith('.localhost') || name === '::1') return 'loopback';
  if (name.endsWith('.local')) return 'private';
  if (!digits) return 'public';
  const [a, b] = [Number(digits[1]), Number(digits[2])];
  if (a === 127) return 'loopback';
  const isPrivate = a === 10 || (a === 172 && b >= 16 && b <= 31) || (a === 192 && b === 168);
  return isPrivate ? 'private' : 'public';
}

export function urlKind(address: string): AddressKind | null {
  const url = parseUrl(address);
  if (!url || !/^https?:$/.test(url.protocol)) return null;
  if (addressScope(url.hostname) !== 'public') return 'url';
  return url.protocol === 'https:' ? 'remote' : null;
}

export const isLocalAddress = (address: string): boolean => urlKind(address) === 'url';

/** Returns only the host and port of an address. Any other text stays as it is. */
export const shortAddress = (address: string): string => parseUrl(address)?.host || address;

/** Returns the name of a server that hasn't reported its own. */
export const nameFromUrl = shortAddress;

function headersOf(value: unknown): Pick<McpInputEntry, 'headers' | 'unusable'> {
  const all = isRecord(value) ? Object.entries(value) : [];
  const isUsable = ([name, text]: [string, unknown]) => HEADER_KEY.test(name) && text != null;
  const headers = all.filter(isUsable).map(([name, text]) => [name, String(text)]);
  const unusable = all.filter((each) => !isUsable(each)).map(([name]) => name);
  return {
    ...(headers.length > 0 && { headers: Object.fromEntries(headers) }),
    ...(unusable.length > 0 && { unusable }),
  };
}

function entryOf(name: unknown, raw: unknown): McpInputEntry | 'command' | null {
  if (!isRecord(raw)) return null;
  const address = [raw.url, raw.serverUrl].find((each) => typeof each === 'string');
  const url = typeof address === 'string' ? address.trim() : '';
  if (!url) return typeof raw.command === 'string' && raw.command.trim() ? 'command' : null;
  const kind = urlKind(url);
  if (!kind) return null;
  const title = typeof name === 'string' ? name.trim().slice(0, LONGEST_NAME) : '';
  return { name: title, kind, url, ...headersOf(raw.headers) };
}

/** Reads a configuration in the formats of other programs: a single server, or a map of them. */
function parseServerJson(text: string): { entries: McpInputEntry[]; commands: number } | null {
  let whole: unknown;
  try {
    whole = JSON.parse(text);
  } catch {}
  if (!isRecord(whole)) return null;
  const single = entryOf(whole.name, whole);
  if (single) return single === 'command' ? { entries: [], commands: 1 } : { entries: [single], commands: 0 };
  const map = whole.mcpServers ?? whole.servers ?? whole;
  const found = Object.entries(isRecord(map) ? map : {}).map(([name, raw]) => entryOf(name, raw));
  return {
    entries: found.filter((entry) => entry !== null && entry !== 'command').slice(0, MOST_ENTRIES),
    commands: found.filter((entry) => entry === 'command').length,
  };
}

export function detectInput(typed: string): McpInputResult {
  const text = typed.trim();
  if (!text) return { kind: 'empty' };
  if (text.startsWith('{')) {
    const found = parseServerJson(text);
    if (!found) return { kind: 'invalid', reason: 'bad_json' };
    if (found.entries.length) return { kind: 'json', entries: found.entries };
    return { kind: 'invalid', reason: found.commands ? 'command' : 'no_servers' };
  }
  const url = SCHEME.test(text) ? text : LOCAL_HOST.test(text) ? `http://${text}` : null;
  if (!url) return { kind: 'invalid', reason: DOTTED_HOST.test(text) ? 'bad_url' : 'command' };
  const kind = urlKind(url);
  if (kind) return { kind, url };
  return { kind: 'invalid', reason: parseUrl(url)?.protocol === 'http:' ? 'http_public' : 'bad_url' };
}
