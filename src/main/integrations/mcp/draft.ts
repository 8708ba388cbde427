import type { LocalServerDraft } from '@shared/bolm-bridge';
import { HEADER_KEY, isLocalAddress } from '@shared/mcp-address';

const LONGEST_NAME = 80;

export interface LocalServerConfig {
  /** The id by which the service knows this MCP server. */
  id: string;
  name: string;
  /** Never sent to the service, and neither are the headers. */
  url: string;
  /** The person who added the server. Nobody else can use it through this computer. */
  userId: string;
  headerKeys: string[];
}

type DraftProblem = 'name' | 'url' | 'header_key' | 'not_local';
type CleanDraft = { ok: true; draft: LocalServerDraft } | { ok: false; code: DraftProblem };

/** Checks and cleans the form that the page sends. Testing a server requires no name. */
export function cleanDraft(raw: LocalServerDraft, needsName = true): CleanDraft {
  const name = raw.name.trim().slice(0, LONGEST_NAME);
  if (needsName && !name) return { ok: false, code: 'name' };
  const url = raw.url.trim();
  if (!URL.canParse(url) || !/^https?:$/.test(new URL(url).protocol)) return { ok: false, code: 'url' };
  const headers = Object.entries(raw.headers)
    .map(([key, value]) => [key.trim(), value] as const)
    .filter(([key]) => key);
  if (headers.some(([key]) => !HEADER_KEY.test(key))) return { ok: false, code: 'header_key' };
  if (!isLocalAddress(url)) return { ok: false, code: 'not_local' };
  return { ok: true, draft: { name, url, headers: Object.fromEntries(headers) } };
}

/** Reads the stored servers. Drops invalid entries, and programs that earlier versions could start. */
export function cleanStored(list: unknown): LocalServerConfig[] {
  if (!Array.isArray(list)) return [];
  return list.flatMap((entry: Partial<Record<keyof LocalServerConfig, unknown>> | null) => {
    const { id, name, url, userId, headerKeys } = entry ?? {};
    if (typeof id !== 'string' || typeof url !== 'string' || !url || typeof userId !== 'string') return [];
    const keys = Array.isArray(headerKeys) ? headerKeys.filter((key) => typeof key === 'string') : [];
    return [{ id, name: String(name ?? ''), url, userId, headerKeys: keys }];
  });
}
