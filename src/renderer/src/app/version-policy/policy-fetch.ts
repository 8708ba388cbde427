import { outdatedPolicyFrom426, type PolicyPlatform, policyForPlatform } from './client-policy';
import { applyClientPolicy, blockClient, identifyClient } from './policy-store';
import { clientHeaderValue, clientVersionLabel } from './version';

const CLIENT_POLICY_PATH = '/public/bolm/client-policy';
export const POLICY_REFRESH_MS = 10_800_000;
const REFRESH_THROTTLE_MS = 600_000;

interface ClientPolicyOptions {
  apiBase: string;
  platform: PolicyPlatform;
  version: string;
  build?: string | null;
  lang: () => string;
}

let options: ClientPolicyOptions | null = null;
let installed = false;
let lastRefresh = Number.NEGATIVE_INFINITY;
let underWay: Promise<void> | null = null;

const withoutSlash = (base: string) => base.replace(/\/$/, '');

/** Returns whether the request goes to the service. The request for the policy itself doesn't count. */
export function isApiRequest(url: string, apiBase: string): boolean {
  const base = withoutSlash(apiBase);
  if (!base || !url.startsWith(base)) return false;
  const rest = url.slice(base.length);
  return /^(?:$|[/?])/.test(rest) && !rest.startsWith(CLIENT_POLICY_PATH);
}

/** Returns the request options with the header added, unless the caller has already set it. */
export function withHeaderIfMissing(init: RequestInit | undefined, name: string, value: string): RequestInit {
  const { headers } = init ?? {};
  const isName = (other: string | undefined) => other?.toLowerCase() === name.toLowerCase();
  if (headers instanceof Headers) {
    const copy = new Headers(headers);
    if (!copy.has(name)) copy.set(name, value);
    return { ...init, headers: copy };
  }
  if (Array.isArray(headers)) {
    const present = headers.some(([other]) => isName(other));
    return { ...init, headers: present ? headers : [...headers, [name, value]] };
  }
  const present = Object.keys(headers ?? {}).some(isName);
  return { ...init, headers: present ? { ...headers } : { ...headers, [name]: value } };
}

function requestUrlOf(input: unknown): string {
  if (typeof input === 'string') return input;
  const { url, href } = (input ?? {}) as { url?: unknown; href?: unknown };
  return typeof url === 'string' ? url : typeof href === 'string' ? href : '';
}

/**
 * Adds the client's version to every request to the service, and locks the window when the service refuses the version
 * as outdated. Replaces the page's fetch function, because some requests don't use `ApiClient`, such as the sign-in.
 */
export function installClientPolicyFetch(next: ClientPolicyOptions): void {
  options = next;
  identifyClient(next.platform, clientVersionLabel(next.version, next.build));
  const send = globalThis.fetch;
  if (installed || !send) return;
  installed = true;
  globalThis.fetch = async (input, init) => {
    const { apiBase, platform, version, build, lang } = options!;
    const ours = isApiRequest(requestUrlOf(input), apiBase);
    let stamped = init;
    if (ours && typeof input === 'string') {
      stamped = withHeaderIfMissing(stamped, 'X-Bolm-Client', clientHeaderValue(platform, version, build));
      if (lang()) stamped = withHeaderIfMissing(stamped, 'X-Bolm-Lang', lang());
    }
    const response = await send(input, stamped);
    if (ours && response.status === 426) void blockIfOutdated(response.clone());
    return response;
  };
}

async function blockIfOutdated(response: Response): Promise<void> {
  const policy = outdatedPolicyFrom426(response.status, await response.json().catch(() => null));
  if (policy) blockClient(policy);
}

/** Loads the policy. Never fails: without a response, the current policy stays in effect. */
export function refreshClientPolicy(when: { force?: boolean; now?: number } = {}): Promise<void> {
  const { force = false, now = Date.now() } = when;
  if (!options || (!force && now - lastRefresh < REFRESH_THROTTLE_MS)) return Promise.resolve();
  if (underWay) return underWay;
  lastRefresh = now;
  underWay = load(options)
    .catch(() => {})
    .finally(() => {
      underWay = null;
    });
  return underWay;
}

async function load({ apiBase, platform }: ClientPolicyOptions): Promise<void> {
  const response = await fetch(withoutSlash(apiBase) + CLIENT_POLICY_PATH, {
    headers: { Accept: 'application/json' },
  });
  if (!response.ok) return;
  const policy = policyForPlatform(await response.json(), platform);
  if (policy) applyClientPolicy(policy);
}
