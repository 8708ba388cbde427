import type { RuntimeStatus } from '@/store/records';
import type { Transport } from './transport';

const jsonOrText = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
};

/** The person's own accounts that agents may think with. */
export const runtimeEndpoints = (api: Transport) => ({
  claudeStatus: () => api.req<RuntimeStatus>('GET', '/bolm/claude'),
  claudeConnect: () => api.req<RuntimeStatus>('POST', '/bolm/claude/connect'),
  claudeSubmitCode: (code: string) => api.req<RuntimeStatus>('POST', '/bolm/claude/code', { code }),
  claudeSubmitToken: (token: string) => api.req<RuntimeStatus>('POST', '/bolm/claude/token', { token }),
  claudeDisconnect: async (purge: boolean): Promise<void> => {
    await api.req('DELETE', `/bolm/claude?purge=${Boolean(purge)}`);
  },

  codexStatus: () => api.req<RuntimeStatus>('GET', '/bolm/codex'),
  codexConnect: () => api.req<RuntimeStatus>('POST', '/bolm/codex/connect'),
  codexComplete: (waitSeconds = 25) =>
    api.req<RuntimeStatus>('POST', '/bolm/codex/complete', { wait_seconds: waitSeconds }),
  codexSubmitAuthJson: (text: string) =>
    api.req<RuntimeStatus>('POST', '/bolm/codex/token', { auth_json: jsonOrText(text) }),
  codexDisconnect: (purge: boolean) =>
    api.req<RuntimeStatus | undefined>('DELETE', `/bolm/codex?purge=${Boolean(purge)}`),
});
