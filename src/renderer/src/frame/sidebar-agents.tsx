import { AvatarFrame } from 'bolm-ui/avatar-frame';
import { memo } from 'react';
import { translate } from '@/lib/texts/translate';
import { openChannel, openDmWithAgent } from '@/store/channels';
import type { Agent } from '@/store/records';
import { AgentAvatar } from '@/ui/agent-avatar';
import { AgentNameBadge } from '@/ui/agent-name-badge';
import { SidebarDmRow } from './sidebar-dm-row';
import { agentLine } from './sidebar-model';

interface AgentRowProps {
  agent: Agent;
  /** The direct message with this agent, once there is one. */
  dmId: string | undefined;
  active: boolean;
  unread: number;
  pulse: number;
  time: string | undefined;
}

// A conversation that can't be made now is made with the next click.
const openDm = (agentId: string) => void openDmWithAgent(agentId).catch(() => {});

const FramedAvatar = ({ agent, active, pulse }: Pick<AgentRowProps, 'agent' | 'active' | 'pulse'>) => {
  const { state } = agent.status;
  const marked = state === 'idle' || state === 'sleeping' ? undefined : state;
  return (
    <AvatarFrame size={24} status={marked} ring={active ? 'var(--d1-row-current)' : 'var(--d1-win)'}>
      <AgentAvatar agentId={agent.id} size={24} state={state} pulse={pulse} />
    </AvatarFrame>
  );
};

export const SidebarAgentRow = memo(({ agent, active, unread, pulse, time }: AgentRowProps) => (
  <SidebarDmRow
    avatar={<FramedAvatar agent={agent} active={active} pulse={pulse} />}
    name={<AgentNameBadge agent={agent} size={12} />}
    sub={agentLine(agent)}
    status={agent.status.state}
    time={time}
    active={active}
    unread={unread}
    muted={agent.status.state === 'sleeping'}
    className={agent.is_active ? undefined : 'agent-off'}
    onClick={() => openDm(agent.id)}
  />
));

/** The guide stands first while the setup is open, and nowhere afterwards. */
export const SidebarGuideRow = memo(({ agent, dmId, active, unread, pulse, time }: AgentRowProps) => (
  <SidebarDmRow
    avatar={<FramedAvatar agent={agent} active={active} pulse={pulse} />}
    name={translate('guide.name')}
    sub={agent.status.current_activity || translate('guide.sub')}
    time={time}
    active={active}
    unread={unread}
    className="side-guide"
    label={translate('guide.pinnedLabel')}
    onClick={() => (dmId ? openChannel(dmId) : openDm(agent.id))}
  />
));
