import { expect, it, vi } from 'vitest';
import { ApiError, NO_RESPONSE } from '@/lib/api/api-error';
import { openWorkspace } from '@/store/testing/workspace';
import { getState } from '../state';
import { loadCodexStatus } from './runtimes';

it('keeps a pending sign-in if there is no connection, but shows an error of the service', async () => {
  const codexStatus = vi.fn();
  const codex = { state: 'awaiting_login' };
  openWorkspace({ codexStatus }, { codex });
  codexStatus.mockRejectedValueOnce(new ApiError(NO_RESPONSE, 'offline'));
  await loadCodexStatus();
  expect(getState().codex).toBe(codex);
  codexStatus.mockRejectedValueOnce(new ApiError(500, 'out of order'));
  await loadCodexStatus();
  expect(getState().codex).toEqual({ state: 'error', error: 'out of order' });
});
