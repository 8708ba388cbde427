/*
 * Supplies the frame and the heading block of an agent's overview. The sheet takes its close
 * action from the column context and puts the status pill among its actions. The hero gets its
 * texts from the caller, but looks up the pulse and the run state itself by agent.
 */
import type { ReactNode } from 'react';
import type { Agent } from '@/lib/records/agents';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { PaneSheet } from '@/ui/pane-rows';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import { AgentStatusPill } from './status-pill';
import { useAgentRunState } from './use-agent-run-state';
import './overview.css';

export function OverviewSheet({ agent, children }: { agent: Agent; children: ReactNode }) {
  const { close } = useCol();
  return (
    <PaneSheet actions={<AgentStatusPill agent={agent} />} onClose={close}>
      <AgentPaneScroll>{children}</AgentPaneScroll>
    </PaneSheet>
  );
}

interface HeroProps {
  agent: Agent;
  name: string;
  sub: string;
  size: number;
  look?: 'centred';
}

export function Hero({ agent, name, sub, size, look }: HeroProps) {
  // An agent without an entry in `pulses` counts as 0, so the avatar gets a number either way.
  const pulse = useStore(({ pulses }) => pulses[agent.id] ?? 0);
  // For an inactive agent `st` is 'sleeping', whatever state its record holds.
  const { st } = useAgentRunState(agent);
  return (
    <div className="ap-hero" data-look={look}>
      <AgentAvatar agentId={agent.id} size={size} state={st} pulse={pulse} interactive />
      <div>
        <h2>{name}</h2>
        <p>{sub}</p>
      </div>
    </div>
  );
}
