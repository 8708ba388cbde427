import { Button } from 'bolm-ui/button';
import { EmptyState } from 'bolm-ui/empty-state';
import { PanelFrame } from 'bolm-ui/panel-frame';
import { translate } from '@/lib/texts/translate';
import { openChannel } from '@/store/channels';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';

/**
 * Stands where this version has no view. Nothing here leads to it, but a link, a notification or the place
 * where the person was last may.
 */
export function LaterArea() {
  const channelId = useStore((state) => state.activeChannelId ?? state.channels[0]?.id);
  return (
    <main className="later">
      <EmptyState
        icon="clock"
        title={translate('later.title')}
        actions={
          channelId && <Button onClick={() => openChannel(channelId)}>{translate('later.back')}</Button>
        }
      >
        {translate('later.text')}
      </EmptyState>
    </main>
  );
}

interface LaterPanelProps {
  /** Whose page it will be, where it is an agent's. */
  agentId?: string;
  onClose: () => void;
}

export function LaterPanel({ agentId, onClose }: LaterPanelProps) {
  const agent = useStore((state) => state.agents.find((each) => each.id === agentId));
  return (
    <PanelFrame title={agent?.name ?? translate('later.title')} onClose={onClose}>
      {agent ? (
        <EmptyState
          art={<AgentAvatar agentId={agentId} size={72} state={agent.status.state} interactive />}
          title={agent.job || agent.name}
        >
          {translate('later.agent')}
        </EmptyState>
      ) : (
        <EmptyState icon="clock" title={translate('later.text')} />
      )}
    </PanelFrame>
  );
}
