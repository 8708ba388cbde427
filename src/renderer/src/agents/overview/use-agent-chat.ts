import type { Agent } from '@/lib/records/agents';
import { openDmWithAgent } from '@/store/channels';
import { closeAgentColumn } from '@/store/panels';
import { getState } from '@/store/state';
import { isPanelFloating } from '@/ui/floating-panel';
import { focusComposer } from '@/ui/focus-composer';
import { dmAgentId } from '@/ui/people';
import { useVoiceCall } from '@/voice/use-voice-call';

/** The ways to talk with an agent; `call` is null where calls can't be made. */
export function useAgentChat({ id }: Agent) {
  const startCall = useVoiceCall();

  /** Resolves to the direct message once it is open. */
  const open = async () => {
    await openDmWithAgent(id).catch(() => {});
    const { activeChannelId, channels } = getState();
    // The person may have gone elsewhere meanwhile: nobody calls from there.
    return channels.find((channel) => channel.id === activeChannelId && dmAgentId(channel) === id);
  };
  return {
    write: () => {
      void open();
      if (isPanelFloating()) closeAgentColumn();
      focusComposer();
    },
    call:
      startCall &&
      (() =>
        void open().then((channel) => {
          if (channel) startCall({ kind: 'dm', channelId: channel.id, agentId: id });
        })),
  };
}
