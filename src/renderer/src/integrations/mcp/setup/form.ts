import type { LocalServerDraft } from '@shared/bolm-bridge';
import { detectInput, type McpInputEntry, type McpInputResult, shortAddress } from '@shared/mcp-address';
import type { McpAuth, McpProbe, McpServer, McpSignIn } from '@/lib/records/mcp-servers';

const USUAL_HEADER = 'Authorization';

export interface SetupForm {
  address: string;
  /** The index of the chosen server, if a pasted configuration contains several. */
  pick: number | null;
  name: string;
  /** The name that was filled in automatically. A new address replaces it, unless the person has edited it. */
  foundName: string;
  auth: McpAuth;
  headerName: string;
  key: string;
  /** The header whose stored value is kept until the person types another one. */
  keptHeader: string | null;
  /** Further headers as they were pasted. Null keeps the stored value. Only local servers receive them. */
  others: Readonly<Record<string, string | null>>;
  clientId: string;
  clientSecret: string;
  ownClient: boolean;
}

type SetupMode = 'add' | 'edit' | 'reconnect';

/** The server that the entered address belongs to. */
export type Target = McpInputEntry;

export const modeOf = (server: McpServer | undefined): SetupMode =>
  !server ? 'add' : server.location === 'local' ? 'edit' : 'reconnect';

export const firstForm = (server: McpServer | undefined): SetupForm => ({
  address: server?.location === 'local' ? '' : (server?.url ?? ''),
  pick: null,
  name: server?.name ?? '',
  foundName: '',
  auth: server?.auth_type ?? 'none',
  headerName: server?.header_name || USUAL_HEADER,
  key: '',
  keptHeader: null,
  others: {},
  clientId: '',
  clientSecret: '',
  ownClient: false,
});

export function targetOf(
  { address, pick }: Pick<SetupForm, 'address' | 'pick'>,
  input: McpInputResult,
): Target | null {
  if (input.kind === 'url' || input.kind === 'remote')
    return { name: '', kind: input.kind, url: input.url || address };
  if (input.kind !== 'json') return null;
  const { entries } = input;
  return (entries.length === 1 ? entries[0] : entries[pick ?? -1]) ?? null;
}

const headersOf = (target: Target | null): [name: string, value: string][] =>
  Object.entries(target?.headers ?? {});

/** Returns the form after a change of the address or the chosen server. New pasted headers replace the old ones. */
export function withAddress(form: SetupForm, change: Pick<SetupForm, 'address' | 'pick'>): SetupForm {
  const before = headersOf(targetOf(form, detectInput(form.address)));
  const target = targetOf(change, detectInput(change.address));
  const headers = headersOf(target);
  const name = form.name === form.foundName ? '' : form.name;
  const next = { ...form, ...change, name };
  if (JSON.stringify(headers) === JSON.stringify(before)) return next;
  const [first, ...rest] = headers;
  const others = Object.fromEntries(rest);
  if (!first) return { ...next, others, ...(form.key === before[0]?.[1] && { key: '', auth: 'none' }) };
  const [headerName, key] = first;
  return withFoundName({ ...next, auth: 'header', headerName, key, others }, target?.name);
}

export const withFoundName = (form: SetupForm, found = ''): SetupForm =>
  form.name ? form : { ...form, name: found, foundName: found };

const headerOf = ({ headerName }: SetupForm) => headerName.trim() || USUAL_HEADER;

/** Returns whether the stored access key is kept, which requires that the name of its header hasn't changed. */
export const keepsKey = (form: SetupForm): boolean =>
  form.keptHeader !== null && form.keptHeader === headerOf(form);

export const hasKey = (form: SetupForm): boolean => form.key.trim() !== '' || keepsKey(form);

/** Returns the headers that have no fields of their own in the form. */
export const otherHeaders = (form: SetupForm): [name: string, value: string | null][] =>
  Object.entries(form.others).filter(([name]) => name.toLowerCase() !== headerOf(form).toLowerCase());

export function draftOf(form: SetupForm, target: Target): LocalServerDraft {
  const key = hasKey(form) ? { [headerOf(form)]: form.key.trim() || null } : {};
  return {
    name: form.name.trim() || shortAddress(target.url),
    url: target.url,
    headers: form.auth === 'header' ? { ...key, ...Object.fromEntries(otherHeaders(form)) } : {},
  };
}

/** Returns a text that identifies the tested configuration. It leaves out the name: a new one needs no new test. */
export const testKey = ({ url, headers }: LocalServerDraft): string => JSON.stringify([url, headers]);

export function signInOf(form: SetupForm): McpSignIn {
  if (form.auth === 'header') return { header_name: headerOf(form), header_value: form.key.trim() };
  const [id, secret] = [form.clientId.trim(), form.clientSecret.trim()];
  if (form.auth !== 'oauth' || !id) return {};
  return { client_id: id, ...(secret && { client_secret: secret }) };
}

/** Returns the names of pasted headers that won't be sent. */
export function missingHeaders(form: SetupForm, target: Target): string[] {
  const signIn = signInOf(form);
  const online = 'header_name' in signIn ? [signIn.header_name] : [];
  const sent = target.kind === 'url' ? Object.keys(draftOf(form, target).headers) : online;
  const missing = headersOf(target).flatMap(([name]) => (sent.includes(name) ? [] : name));
  return [...missing, ...(target.unusable ?? [])];
}

/** Returns whether the form contains everything that the sign-in to an online server needs. */
export function canSignIn(form: SetupForm, probe: McpProbe | null): boolean {
  if (form.auth === 'header') return form.key.trim() !== '';
  const needsClient = form.auth === 'oauth' && form.ownClient && probe?.oauth && !probe.oauth.dcr;
  return !needsClient || form.clientId.trim() !== '';
}
