import { PATIENCE_MS } from '@/lib/api/patience';
import {
  type AgentTemplate,
  type AgentTemplateCatalog,
  isValidAgentTemplate,
  normalizeTemplateCatalog,
} from './template';

class TemplateFetchError extends Error {
  override readonly name = 'TemplateFetchError';
  constructor(
    /** 0 without an answer. */
    readonly status: number,
    readonly path: string,
  ) {
    super(status ? `HTTP ${status}` : 'network');
  }
}

const CATALOG = '/public/bolm/agent-templates';

/** Open to everyone, so the session's token stays at home. */
async function ask(address: string, path: string): Promise<Response> {
  try {
    return await fetch(address, {
      headers: { Accept: 'application/json' },
      signal: AbortSignal.timeout(PATIENCE_MS),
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

/** Null: there is no such template, or none that this page can show. */
export async function fetchAgentTemplate(apiBase: string, slug: string): Promise<AgentTemplate | null> {
  const path = `${CATALOG}/…`;
  const response = await ask(`${apiBase}${CATALOG}/${encodeURIComponent(slug)}`, path);
  if (response.status === 404) return null;
  if (!response.ok) throw new TemplateFetchError(response.status, path);
  const template: unknown = await response.json();
  return isValidAgentTemplate(template) ? template : null;
}
