import { net } from 'electron';
import { z } from 'zod';
import { API_URL } from '../../session/addresses';
import { getAuthToken } from '../../session/session';

const TIMEOUT_MS = 15_000;

const records = z.array(z.object({ id: z.string() }));
const answer = z.object({ servers: records });

/**
 * Returns the ids of all MCP servers that the service has for the signed-in person. There is a list for each of their
 * organisations and a personal one. Throws if one can't be loaded, because a missing server may be in it.
 */
export async function fetchServerIds(): Promise<Set<string>> {
  const token = getAuthToken();
  const ask = async (path: string, org?: string): Promise<unknown> => {
    const response = await net.fetch(API_URL + path, {
      headers: { Authorization: `Bearer ${token}`, ...(org && { 'X-Bolm-Org': org }) },
      redirect: 'error',
      credentials: 'omit',
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    if (!response.ok) throw new Error(`${path}: HTTP ${response.status}`);
    return response.json();
  };
  const orgs = records.parse(await ask('/orgs')).map(({ id }) => id);
  const lists = await Promise.all(['personal', ...orgs].map((org) => ask('/bolm/mcp-servers', org)));
  return new Set(lists.flatMap((list) => answer.parse(list).servers.map(({ id }) => id)));
}
