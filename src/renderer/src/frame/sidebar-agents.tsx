/*
 * Draws the sidebar rows for direct messages with agents, including the separate row for the
 * guide. Both rows take the same props, share `FramedAvatar` and `openDm`, and leave the layout to
 * `SidebarDmRow`. State and text are derived on each render from the agent's record and its
 * current run, so the rows hold no state of their own.
 */
import { AvatarFrame } from 'bolm-ui/avatar-frame';
import { moodOfPhase } from 'bolm-ui/runs/sentences';
import { memo } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { isGuideAgent } from '@/store/agents/agents';
import { openChannel, openDmWithAgent } from '@/store/conversations/channels';
import { AgentAvatar } from '@/ui/agent-avatar';
import { AgentNameBadge } from '@/ui/agent-name-badge';
import { RunModuleLogo } from '@/ui/run-module-logo';
import { agentActivity, agentLine, agentState, type LiveRun } from './agent-doing';
import { SidebarDmRow } from './sidebar-dm-row';

interface AgentRowProps {
  agent: Agent;
  run: LiveRun | undefined;
  /** The id of the direct message with this agent, once there is one. */
  dmId: string | undefined;
  /** The direct message with this agent is being created. */
  opening: boolean;
  active: boolean;
  unread: number;
  pulse: number;
  time: string | undefined;
}

/**
 * Without a known conversation, `openDmWithAgent` takes over and its outcome is dropped. The row
 * learns of the progress through the `opening` prop.
 */
function openDm({ agent, dmId }: AgentRowProps): void {
  if (dmId) openChannel(dmId);
  else void openDmWithAgent(agent.id);
}

const FramedAvatar = ({ agent, run, pulse }: AgentRowProps) => {
  // The avatar gets this state unchanged. Only the frame uses the reduced `marked`, which leaves
  // out idle and sleeping agents.
  const state = agentState(agent, run);
  // The guide's reported status only reflects the setup's progress, so its avatar shows a status only during a run.
  const marked =
    state === 'idle' || state === 'sleeping' || (isGuideAgent(agent) && !run) ? undefined : state;
  return (
    <AvatarFrame size={24} status={marked}>
      <AgentAvatar
        agentId={agent.id}
        size={24}
        state={state}
        pulse={pulse}
        lazy
        mood={run && moodOfPhase(run.trace.phase)}
      />
    </AvatarFrame>
  );
};

/**
 * `memo` compares the props by identity, so a changed agent or run must arrive as a new object.
 * One that was modified in place wouldn't redraw the row.
 */
export const SidebarAgentRow = memo((props: AgentRowProps) => {
  const { agent, run, active, unread, time } = props;
  const state = agentState(agent, run);
  // Used in both forms of the second line. The module logo joins it only for an active agent with
  // a run, so a deactivated agent shows the text alone.
  const line = agentLine(agent, run);
  return (
    <SidebarDmRow
      opening={props.opening}
      onClick={() => openDm(props)}
      avatar={<FramedAvatar {...props} />}
      name={<AgentNameBadge agent={agent} size={12} />}
      sub={
        agent.is_active && run ? (
          <span className="agent-sub-act">
            <RunModuleLogo run={run.trace} />
            <span className="agent-sub-text">{line}</span>
          </span>
        ) : (
          line
        )
      }
      status={state}
      time={time}
      active={active}
      unread={unread}
      muted={state === 'sleeping'}
      className={agent.is_active ? undefined : 'agent-off'}
    />
  );
});

/** The row of the guide. It comes first, and disappears once the setup is finished. */
export const SidebarGuideRow = memo((props: AgentRowProps) => {
  // The second line takes the first text that isn't empty: the run's line, then the agent's
  // activity, then a fixed text. Without a run there is no status, which matches the unmarked
  // avatar.
  const { agent, run, active, unread, time } = props;
  return (
    <SidebarDmRow
      opening={props.opening}
      onClick={() => openDm(props)}
      avatar={<FramedAvatar {...props} />}
      name={translate('guide.name')}
      sub={run?.line || agentActivity(agent) || translate('guide.sub')}
      status={run && agentState(agent, run)}
      time={time}
      active={active}
      unread={unread}
      className="side-guide"
      label={translate('guide.pinnedLabel')}
    />
  );
});
