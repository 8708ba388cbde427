/*
 * Builds the calls for agent runs and their errors, and for the steps of the setup. Answers about
 * runs mostly pass through readers, which `listOf` applies to each entry, while the setup calls
 * only give the answer a type. Nothing is kept between calls.
 */
import { isRecord } from 'bolm-ui/fields';
import { readRun, readRunError, readRunStep } from '@/lib/readers/runs';
import type { SetupAction, SetupFlow } from '@/lib/records/setup';
import { path, query } from './path';
import { listOf, member } from './responses';
import type { Transport } from './transport';

export const runEndpoints = (api: Transport) => ({
  listRuns: async (agent: string) => api.req('GET', path`/agents/${agent}/runs`),
  // The run's id is put in before the step's own fields, so a `run_id` that the service does send
  // wins. An entry that isn't a record reaches the reader as false.
  getRunSteps: async (run: string) =>
    // The service may omit the run's id in these steps.
    api.readList(
      (step) => readRunStep.partial(isRecord(step) && { run_id: run, ...step }),
      'GET',
      path`/bolm/runs/${run}/steps`,
    ),
  getRuns: async (runs: string[], options: { live?: boolean } = {}) => {
    const search = query({ ids: runs.join(','), live: options.live && '1' });
    return listOf(await api.req('GET', `/bolm/runs?${search}`), 'runs', readRun.partial);
  },
  retryRun: async (run: string): Promise<void> => {
    await api.req('POST', path`/bolm/runs/${run}/retry`);
  },

  dismissRunError: async (run: string): Promise<void> => {
    await api.req('POST', path`/bolm/runs/${run}/dismiss`);
  },
  listRunErrors: async () => {
    const answer = await api.req('GET', '/bolm/run-errors');
    return {
      errors: listOf(answer, 'errors', readRunError),
      total: member<number | undefined>(answer, 'total') ?? 0,
    };
  },
});

export const setupEndpoints = (api: Transport) => ({
  getSetup: () => api.req('GET', '/bolm/setup'),
  getSetupAction: async (action: string) =>
    api.req<{ action: SetupAction }>('GET', path`/bolm/setup/actions/${action}`),
  // Null and undefined `params` are left out of the body, but an empty object is truthy and is
  // sent.
  decideSetupAction: async (action: string, accept: boolean, params?: Record<string, unknown> | null) =>
    api.req<{ action: SetupAction; open?: SetupFlow | null }>(
      'POST',
      path`/bolm/setup/actions/${action}/decide`,
      params ? { accept, params } : { accept },
    ),
  // An empty `detail` is left out, just like null.
  completeSetupAction: async (action: string, ok: boolean, detail?: string | null) =>
    api.req<{ action: SetupAction }>(
      'POST',
      path`/bolm/setup/actions/${action}/complete`,
      detail ? { ok, detail } : { ok },
    ),
});
