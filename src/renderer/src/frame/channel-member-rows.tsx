/*
 * Renders the rows of the members panel, one kind for agents and one for people. An agent's row
 * combines the agent's record with its current run to get the avatar, the status line and the
 * available actions. The same actions appear in the menu at the row's end and in the one opened by
 * a right click. Removal is only reported to the parent, which asks for confirmation.
 */
import { IconButton } from 'bolm-ui/icon-button';
import { ListRow } from 'bolm-ui/list-row';
import { Menu, MenuAt, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { moodOfPhase } from 'bolm-ui/runs/sentences';
import { type ReactNode, useState } from 'react';
import { isAgentWorking } from '@/lib/agent-work';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { openDmWithAgent } from '@/store/conversations/channels';
import { openAgentColumn } from '@/store/panels';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { HumanAvatar } from '@/ui/human-avatar';
import { useHumansIndex, useMyDisplayName } from '@/ui/people';
import { useStopAgent } from '@/ui/stop-agent';
import { agentState, type LiveRun } from './agent-doing';
import { memberLine } from './channel-members';

/**
 * `void` drops the promise, so the menu doesn't wait for the conversation to open.
 */
const write = (agent: Agent) => void openDmWithAgent(agent.id);
const openProfile = (agent: Agent) => openAgentColumn(agent.id);

/**
 * The status goes into a data attribute on the span, and the empty `i` element gives the styles
 * something to draw the mark with.
 */
const StatusLine = ({ status, children }: { status: string; children: ReactNode }) => (
  <span className="member-line" data-status={status}>
    <i />
    <span>{children}</span>
  </span>
);

interface AgentActionsProps {
  agent: Agent;
  run: LiveRun | undefined;
  channel: Channel;
  /**
   * Only asks for the removal; nothing has been removed when this returns.
   */
  onRemove: () => void;
}

/**
 * Offers stopping only for an active agent that is working, and the existence of a run counts as a
 * sign of work. Removing needs `channel.kind` to be 'channel', so direct conversations don't offer
 * it. The separator belongs to that condition, so that it never ends the menu on its own.
 */
function AgentActions({ agent, run, channel, onRemove }: AgentActionsProps) {
  const stop = useStopAgent();
  return (
    <>
      <MenuItem icon="user" onSelect={() => openProfile(agent)}>
        {translate('members.openProfile')}
      </MenuItem>
      <MenuItem icon="send" onSelect={() => write(agent)}>
        {translate('d1.message')}
      </MenuItem>
      {agent.is_active && isAgentWorking(agent, run !== undefined) && (
        <MenuItem icon="stop" onSelect={() => stop(agent.id)}>
          {translate('stop.label')}
        </MenuItem>
      )}
      {channel.kind === 'channel' && (
        <>
          <MenuSeparator />
          <MenuItem icon="userMinus" tone="danger" onSelect={onRemove}>
            {translate('members.remove', { channel: channel.name })}
          </MenuItem>
        </>
      )}
    </>
  );
}

export function AgentRow(actions: AgentActionsProps) {
  const { agent, run } = actions;
  // Where the right click happened, or null while that menu is closed. The menu at the row's end
  // keeps its own state.
  const [point, setPoint] = useState<{ x: number; y: number } | null>(null);
  // An agent without an entry counts as 0.
  const pulse = useStore((state) => state.pulses[agent.id] ?? 0);
  // Comes from the run if there is one, otherwise from the reported status. For an inactive agent
  // the status line overrides it with 'off'.
  const state = agentState(agent, run);
  const more = translate('members.more', { name: agent.name });
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button at the row's end opens the same menu
    <div
      onContextMenu={(event) => {
        // Keeps the default context menu from opening as well.
        event.preventDefault();
        // These coordinates are relative to the window and not to the row or a scrolled list, and
        // are spread into `MenuAt` as its position.
        setPoint({ x: event.clientX, y: event.clientY });
      }}
    >
      <ListRow
        variant="item"
        off={!agent.is_active}
        lead={
          <AgentAvatar
            agentId={agent.id}
            size={32}
            state={state}
            pulse={pulse}
            mood={run && moodOfPhase(run.trace.phase)}
          />
        }
        title={agent.name}
        sub={<StatusLine status={agent.is_active ? state : 'off'}>{memberLine(agent, run)}</StatusLine>}
        onClick={() => openProfile(agent)}
        end={
          <Menu align="end" trigger={<IconButton icon="more" size="sm" label={more} tip={false} />}>
            <AgentActions {...actions} />
          </Menu>
        }
      />
      {point && (
        <MenuAt {...point} label={more} onClose={() => setPoint(null)}>
          <AgentActions {...actions} />
        </MenuAt>
      )}
    </div>
  );
}

export function PersonRow({ userId }: { userId: string }) {
  // Can be undefined, as a member's id may have no entry in the index. The row still renders then,
  // with a replacement name and without a handle.
  const human = useHumansIndex().byId.get(userId);
  // Gives false while no profile is loaded, so everybody is shown as an ordinary member until
  // then.
  const isMe = useStore((state) => state.profile?.user.id === userId);
  const myName = useMyDisplayName();
  // `||` makes an empty name fall through like a missing one. Without a name in the index, the
  // person's own row uses their display name, and another member's row the general word for a
  // person.
  const name = human?.name || (isMe ? myName : translate('members.person'));
  const status = translate(isMe ? 'members.online' : 'members.member');
  return (
    <ListRow
      variant="item"
      lead={<HumanAvatar human={human} name={name} size={32} />}
      title={isMe ? `${name} ${translate('members.you')}` : name}
      sub={
        <StatusLine status={isMe ? 'online' : 'off'}>
          {human?.handle ? `@${human.handle} · ${status}` : status}
        </StatusLine>
      }
    />
  );
}
