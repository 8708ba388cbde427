import type { ApiClient } from '@/lib/api/api-client';
import { NO_RESPONSE, toApiError } from '@/lib/api/api-error';
import type { RuntimeStatus } from '@/lib/records/runtimes';
import { counters, getApi, getState, setState } from '../state';

/** The value of `error` if the service doesn't support the runtime. */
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
    // Without a response, the known status stays, for example that of a pending sign-in.
    if (error.status === NO_RESPONSE && known) return known;
    return { state: 'error', error: error.isMissing ? RUNTIME_MISSING : error.message };
  });
  if (generation === counters.loadGeneration) setState({ [field]: status });
}

export const loadClaudeStatus = () => loadStatus('claude', (api) => api.claudeStatus());
export const loadCodexStatus = () => loadStatus('codex', (api) => api.codexStatus());
export const loadRuntimeStatus = (field: RuntimeField) =>
  field === 'claude' ? loadClaudeStatus() : loadCodexStatus();

/**
 * Changes the account of a runtime and stores the new status, unless another workspace was loaded in the meantime or
 * `isWanted` returns false.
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
