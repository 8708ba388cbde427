/*
 * Checks how holds are counted, using a bridge of mocks; both halves share the module's hold count
 * and refusal flag, so each must release what it takes.
 */
import type { BolmBridge } from '@shared/bolm-bridge';
import { expect, test, vi } from 'vitest';
import { endRefusedSession, holdSession, renewSession } from './session-end';
import { setBridge } from './state';

test('a refused session ends once nothing holds it any more, unless there is a new one', () => {
  const bridge = { logout: vi.fn(), setSession: vi.fn(async () => {}) };
  setBridge(bridge as unknown as BolmBridge);
  const [dialog, codes] = [holdSession(), holdSession()];
  endRefusedSession();
  codes();
  expect(bridge.logout).not.toHaveBeenCalled();
  dialog();
  expect(bridge.logout).toHaveBeenCalledOnce();

  const again = holdSession();
  endRefusedSession();
  // Clears the noted refusal, so the release below brings the count to 0 without a second logout.
  renewSession('new');
  again();
  expect(bridge.setSession).toHaveBeenCalledWith({ token: 'new' });
  expect(bridge.logout).toHaveBeenCalledOnce();
});
