/*
 * Tests, saves and removes the MCP servers of the person who is signed in. Drafts pass through
 * `cleanDraft` before anything else uses them. Saving stores the header values through `secrets`,
 * while the settings file gets only what `secrets.set` returns as `headerKeys`. Ownership ties the
 * functions together: `ownerOf` looks up who added a server, and stored header values are used
 * only for that person.
 */
import type { LocalServerDraft, LocalTestResult, McpLocalState } from '@shared/bolm-bridge';
import { getPerson } from '../../session/session';
import { openClient } from './client';
import { cleanDraft } from './draft';
import { connectProblem } from './failures';
import { currentUser, forget, getState, restart, retry } from './link';
import { mcpFile, secrets } from './store';

const LONGEST_ID = 100;
const LONGEST_DETAIL = 600;

const ownerOf = (id: string): string | undefined =>
  mcpFile()
    .get('servers')
    .find((server) => server.id === id)?.userId;

/** Tests the connection to a server without saving anything. */
export async function testDraft(raw: LocalServerDraft, id: string | null): Promise<LocalTestResult> {
  const clean = cleanDraft(raw, false);
  if (!clean.ok) return clean;
  const { url, headers } = clean.draft;
  const owner = id ? ownerOf(id) : undefined;
  // A `null` value stands for a header whose stored value should be used, as in `{ Authorization:
  // null }`.
  const needsStored = Object.values(headers).includes(null);
  // Stored header values are used only once the service has confirmed who is signed in.
  const person = currentUser() || getPerson();
  if (needsStored && owner && !person) return { ok: false, code: 'offline' };
  // For a new server or another person's, `null` replaces the id, so no stored values are looked
  // up under it.
  const values = secrets.resolve(owner && owner === person ? id : null, headers);
  try {
    const client = await openClient(url, values, () => {});
    void client.close();
    if (id) retry(id);
    return { ok: true, tools: client.tools, serverName: client.serverName };
  } catch (error) {
    const detail = error instanceof Error ? error.message : String(error);
    // Keys are removed before the text is cut, because a key cut in half would no longer match.
    return {
      ok: false,
      code: connectProblem(error),
      detail: withoutKeys(detail, values).slice(0, LONGEST_DETAIL),
    };
  }
}

/** Removes header values from an error message: the server or Node may quote a header that it rejects. */
function withoutKeys(text: string, values: Record<string, string>): string {
  // A server may quote only part of a value: `Bearer abc12345` is searched for whole, then as
  // `Bearer` and `abc12345`. Parts of up to five characters stay, since replacing them would
  // garble ordinary words.
  const keys = Object.values(values).flatMap((value) => [value, ...value.split(/\s+/)]);
  return keys.filter((key) => key.length > 5).reduce((rest, key) => rest.replaceAll(key, '…'), text);
}

export function saveServer(rawId: string, raw: LocalServerDraft): McpLocalState {
  const id = rawId.trim();
  const userId = currentUser();
  if (!id || id.length > LONGEST_ID) throw new Error('id');
  if (!userId) throw new Error('offline');
  const clean = cleanDraft(raw);
  if (!clean.ok) throw new Error(clean.code);
  // Another person's server and its header values must not be overwritten.
  if ((ownerOf(id) ?? userId) !== userId) throw new Error('id');
  const { name, url, headers } = clean.draft;
  const config = { id, name, url, userId, headerKeys: secrets.set(id, headers) };
  // Replaces the entry with the same id, if there is one, and puts the new one last.
  mcpFile().set('servers', (all) => [...all.filter((server) => server.id !== id), config]);
  restart(id, config);
  return getState();
}

export function forgetServer(id: string): McpLocalState {
  const userId = currentUser();
  if (!userId || ownerOf(id) === userId) forget(id);
  return getState();
}
