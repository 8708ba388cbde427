// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { setLanguage } from '@/lib/texts/translate';
import { removeAgentLocally } from '@/store/agents/agents';
import { agent, openWorkspace } from '@/store/testing/workspace';
import { type CallTarget, openVoiceCall } from '../call-target';
import { callControls } from './call-controls';
import type { CallEngine } from './call-engine';
import './texts';

test('an agent that is deleted while it is called is still named', async () => {
  setLanguage('en');
  // Deletes Bruno before the request fails, so a name looked up only afterwards would be missing.
  const openDm = async () => {
    removeAgentLocally('Bruno');
    throw new ApiError(404, 'gone');
  };
  openWorkspace({ openDm }, { agents: [agent('Bruno')] });
  const target: CallTarget = { kind: 'dm', channelId: 'general', agentId: 'Nora' };
  // `switchTo` reports a failure only while this same object is the current target, so the call
  // has to be opened first.
  openVoiceCall(target);
  const tell = vi.fn();
  callControls({ target, tell } as unknown as CallEngine).onSwitch?.('Bruno');
  // `onSwitch` doesn't return the promise of `switchTo`, so the test has to poll for the message.
  await vi.waitFor(() =>
    expect(tell).toHaveBeenCalledWith('Bruno could not be called. The call goes on here.'),
  );
});
