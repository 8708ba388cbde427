import { Avatar, type AvatarProps } from 'bolm-ui/avatar';
import { memo } from 'react';
import { translate } from '@/lib/texts/translate';
import { openChannel, openDmWithAgent } from '@/store/channels';
import type { Agent, AgentState } from '@/store/records';
import { AgentAvatar } from '@/ui/agent-avatar';
import { AgentNameBadge } from '@/ui/agent-name-badge';
import { agentLine } from './sidebar-model';
import { SidebarDmRow } from './sidebar-rows';

const AVATAR_STATUS: Partial<Record<AgentState, AvatarProps['status']>> = {
  working: 'busy',
  waiting: 'away',
  error: 'error',
};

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

const FramedAvatar = ({ agent, pulse }: Pick<AgentRowProps, 'agent' | 'pulse'>) => {
  const { state } = agent.status;
  return (
    <Avatar size={24} look="plain" status={AVATAR_STATUS[state]}>
      <AgentAvatar agentId={agent.id} size={24} state={state} pulse={pulse} />
    </Avatar>
  );
};

export const SidebarAgentRow = memo(({ agent, active, unread, pulse, time }: AgentRowProps) => (
  <SidebarDmRow
    avatar={<FramedAvatar agent={agent} pulse={pulse} />}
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
    avatar={<FramedAvatar agent={agent} pulse={pulse} />}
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
