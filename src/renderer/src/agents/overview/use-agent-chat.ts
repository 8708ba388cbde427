import type { Agent } from '@/lib/records/agents';
import { openDmWithAgent } from '@/store/conversations/channels';
import { getState } from '@/store/state';
import { useVoiceCall } from '@/voice/use-voice-call';

/** Returns functions that open a chat or start a call with an agent; `call` is null if calls aren't possible. */
export function useAgentChat({ id }: Agent) {
  const startCall = useVoiceCall();
  return {
    write: () => void openDmWithAgent(id),
    call:
      startCall &&
      (() =>
        void openDmWithAgent(id).then((channelId) => {
          // Don't call if the person has opened another conversation in the meantime.
          if (channelId && channelId === getState().activeChannelId) {
            startCall({ kind: 'dm', channelId, agentId: id });
          }
        })),
  };
}
