import { RESPONSE_TIMEOUT_MS } from '@/lib/api/timeout';
import {
  type AgentTemplate,
  type AgentTemplateCatalog,
  isValidAgentTemplate,
  normalizeTemplateCatalog,
} from './template';

class TemplateFetchError extends Error {
  override readonly name = 'TemplateFetchError';
  constructor(
    /** The HTTP status; 0 if there was no response. */
    readonly status: number,
    readonly path: string,
  ) {
    super(status ? `HTTP ${status}` : 'network');
  }
}

const CATALOG = '/public/bolm/agent-templates';

/** Requests the public catalog. It needs no sign-in, so the session's token isn't sent. */
async function ask(address: string, path: string): Promise<Response> {
  try {
    return await fetch(address, {
      headers: { Accept: 'application/json' },
      signal: AbortSignal.timeout(RESPONSE_TIMEOUT_MS),
    });
  } catch {
    throw new TemplateFetchError(0, path);
  }
}

export async function fetchAgentTemplates(apiBase: string): Promise<AgentTemplateCatalog> {
  const response = await ask(apiBase + CATALOG, CATALOG);
  if (!response.ok) throw new TemplateFetchError(response.status, CATALOG);
  return normalizeTemplateCatalog(await response.json());
}

/** Returns null if there is no such template or if it is invalid. */
export async function fetchAgentTemplate(apiBase: string, slug: string): Promise<AgentTemplate | null> {
  const path = `${CATALOG}/…`;
  const response = await ask(`${apiBase}${CATALOG}/${encodeURIComponent(slug)}`, path);
  if (response.status === 404) return null;
  if (!response.ok) throw new TemplateFetchError(response.status, path);
  const template: unknown = await response.json();
  return isValidAgentTemplate(template) ? template : null;
}
