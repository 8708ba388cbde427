/*
 * Asks the service for the status of each runtime and stores it under that runtime's own field. A
 * failed request is stored as well, as a status with state `error`, so the caller gets no
 * rejection from it.
 */
import type { ApiClient } from '@/lib/api/api-client';
import { toApiError } from '@/lib/api/api-error';
import type { RuntimeStatus } from './records';
import { counters, getApi, setState } from './state';

/** Stands in `error` when the service knows no such runtime. */
const RUNTIME_MISSING = '__missing__';

async function loadStatus(
  field: 'claude' | 'codex',
  ask: (api: ApiClient) => Promise<RuntimeStatus>,
): Promise<void> {
  const api = getApi();
  if (!api) return;
  // If this count changes during the request, the result belongs to an earlier load and is
  // dropped.
  const generation = counters.loadGeneration;
  const status = await ask(api).catch((failure): RuntimeStatus => {
    const error = toApiError(failure);
    return { state: 'error', error: error.isMissing ? RUNTIME_MISSING : error.message };
  });
  if (generation === counters.loadGeneration) setState({ [field]: status });
}

export const loadClaudeStatus = () => loadStatus('claude', (api) => api.claudeStatus());
export const loadCodexStatus = () => loadStatus('codex', (api) => api.codexStatus());
