import type { Agent } from '@/lib/records/agents';
import { openDmWithAgent } from '@/store/channels';
import { closeAgentColumn } from '@/store/panels';
import { getState } from '@/store/state';
import { isPanelFloating } from '@/ui/floating-panel';
import { focusComposer } from '@/ui/focus-composer';
import { useVoiceCall } from '@/voice/use-voice-call';

/** The ways to talk with an agent; `call` is null where calls can't be made. */
export function useAgentChat({ id }: Agent) {
  const startCall = useVoiceCall();
  return {
    write: () => {
      void openDmWithAgent(id);
      if (isPanelFloating()) closeAgentColumn();
      focusComposer();
    },
    call:
      startCall &&
      (() =>
        void openDmWithAgent(id).then((channelId) => {
          // The person may have gone elsewhere meanwhile: nobody calls from there.
          if (channelId && channelId === getState().activeChannelId) {
            startCall({ kind: 'dm', channelId, agentId: id });
          }
        })),
  };
}
