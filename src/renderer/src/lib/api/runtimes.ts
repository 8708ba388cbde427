/*
 * Builds the calls that connect, check and disconnect the accounts. Most changes go through one
 * helper, which allows the long timeout and reads the new status from the answer.
 */
import { readRuntimeStatus } from '@/lib/readers/runtimes';
import { LONG_TIMEOUT } from './timeout';
import type { Transport } from './transport';

/**
 * Text that isn't JSON is sent on as it is, so that the service can judge it and no error is
 * thrown here.
 */
const jsonOrText = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
};

/** The person's own AI accounts, on which agents can run. The response to a change may be empty. */
export const runtimeEndpoints = (api: Transport) => {
  const change = async (method: 'POST' | 'DELETE', path: string, body?: unknown) =>
    readRuntimeStatus(await api.req(method, path, body, LONG_TIMEOUT));
  return {
    claudeStatus: () => api.read(readRuntimeStatus, 'GET', '/bolm/claude'),
    claudeConnect: () => change('POST', '/bolm/claude/connect'),
    claudeSubmitCode: (code: string) => change('POST', '/bolm/claude/code', { code }),
    claudeSubmitToken: (token: string) => change('POST', '/bolm/claude/token', { token }),
    // Unlike `codexDisconnect`, this has the normal timeout and ignores the answer.
    claudeDisconnect: async (purge: boolean): Promise<void> => {
      await api.req('DELETE', `/bolm/claude?purge=${purge}`);
    },

    codexStatus: () => api.read(readRuntimeStatus, 'GET', '/bolm/codex'),
    codexConnect: () => change('POST', '/bolm/codex/connect'),
    // The service is asked to wait 25 seconds, well below the normal timeout of 60. With a longer
    // wait, the client could give up first.
    codexComplete: async (waitSeconds = 25) =>
      readRuntimeStatus(await api.req('POST', '/bolm/codex/complete', { wait_seconds: waitSeconds })),
    codexSubmitAuthJson: (text: string) =>
      change('POST', '/bolm/codex/token', { auth_json: jsonOrText(text) }),
    codexDisconnect: (purge: boolean) => change('DELETE', `/bolm/codex?purge=${purge}`),
  };
};
