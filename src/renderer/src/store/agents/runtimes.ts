import type { ApiClient } from '@/lib/api/api-client';
import { NO_ANSWER, toApiError } from '@/lib/api/api-error';
import type { RuntimeStatus } from '@/lib/records/runtimes';
import { counters, getApi, getState, setState } from '../state';

/** Stands in `error` when the service knows no such runtime. */
const RUNTIME_MISSING = '__missing__';

export type RuntimeField = 'claude' | 'codex';

export const isRuntimeMissing = (status: RuntimeStatus | null): boolean => status?.error === RUNTIME_MISSING;

async function loadStatus(
  field: RuntimeField,
  ask: (api: ApiClient) => Promise<RuntimeStatus>,
): Promise<void> {
  const api = getApi();
  if (!api) return;
  const generation = counters.loadGeneration;
  const status = await ask(api).catch((failure): RuntimeStatus => {
    const error = toApiError(failure);
    const known = getState()[field];
    // No connection says nothing about the account, and ends no sign-in that is under way.
    if (error.status === NO_ANSWER && known) return known;
    return { state: 'error', error: error.isMissing ? RUNTIME_MISSING : error.message };
  });
  if (generation === counters.loadGeneration) setState({ [field]: status });
}

export const loadClaudeStatus = () => loadStatus('claude', (api) => api.claudeStatus());
export const loadCodexStatus = () => loadStatus('codex', (api) => api.codexStatus());
export const loadRuntimeStatus = (field: RuntimeField) =>
  field === 'claude' ? loadClaudeStatus() : loadCodexStatus();

/**
 * Changes an account and keeps what the service answers, unless the person works elsewhere by then or `isWanted`
 * says no.
 */
export async function updateRuntime(
  field: RuntimeField,
  change: (api: ApiClient) => Promise<RuntimeStatus | undefined>,
  isWanted = () => true,
): Promise<RuntimeStatus | undefined> {
  const generation = counters.loadGeneration;
  const status = await change(getApi()!);
  if (generation !== counters.loadGeneration || !isWanted()) return undefined;
  if (status) setState({ [field]: status });
  else await loadRuntimeStatus(field);
  return status;
}
