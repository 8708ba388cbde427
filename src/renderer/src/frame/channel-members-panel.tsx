import { Group } from 'bolm-ui/group';
import { Heading } from 'bolm-ui/heading';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { ListRow } from 'bolm-ui/list-row';
import { Menu, MenuAt, MenuItem, MenuLabel, MenuSeparator } from 'bolm-ui/menu';
import { moodOfPhase } from 'bolm-ui/runs/sentences';
import { showToast } from 'bolm-ui/toast';
import { type ReactNode, useState } from 'react';
import { ContextSection } from '@/context-usage/context-section';
import { isAgentWorking } from '@/lib/agent-work';
import { isGeneralChannelName } from '@/lib/channel-names';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { withoutGuide } from '@/store/agents';
import { removeChannel } from '@/store/channel-settings';
import { addAgentToChannel, openDmWithAgent, removeAgentFromChannel } from '@/store/channels';
import { closePanel, openAgentColumn } from '@/store/panels';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ChannelEditDialog } from '@/ui/channel-edit-dialog';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { errorText } from '@/ui/errors';
import { HumanAvatar } from '@/ui/human-avatar';
import { PanelBackButton } from '@/ui/panel-back-button';
import { isAgentPairDm, useAgentsIndex, useHumansIndex, useMyDisplayName } from '@/ui/people';
import { useStopAgent } from '@/ui/stop-agent';
import { agentState, type LiveRun, useLiveRuns } from './agent-doing';
import { channelAgents, memberLine } from './channel-members';
import { DangerConfirmDialog } from './danger-confirm-dialog';
import './channel-texts';
import './channel-members-panel.css';

const failed = (title: string, failure: unknown) =>
  showToast({ tone: 'error', title, description: errorText(failure) });

const write = (agent: Agent) => void openDmWithAgent(agent.id).catch(() => {});
const openProfile = (agent: Agent) => openAgentColumn(agent.id);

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
  onRemove: () => void;
}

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

function AgentRow(actions: AgentActionsProps) {
  const { agent, run } = actions;
  const [point, setPoint] = useState<{ x: number; y: number } | null>(null);
  const pulse = useStore((state) => state.pulses[agent.id] ?? 0);
  const state = agentState(agent, run);
  const more = translate('members.more', { name: agent.name });
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the same menu hangs on the button at its end
    <div
      onContextMenu={(event) => {
        event.preventDefault();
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

function AddAgent({ channel, agents }: { channel: Channel; agents: readonly Agent[] }) {
  const members = new Set(channel.members.map((member) => member.id));
  const candidates = agents.filter((agent) => !members.has(agent.id));
  const add = (agent: Agent) =>
    addAgentToChannel(channel.id, agent.id).catch((failure) =>
      failed(translate('members.addFailed'), failure),
    );
  return (
    <Menu
      trigger={
        <button type="button" className="bw-lr member-add" disabled={candidates.length === 0}>
          <span className="bw-lr-lead">
            <Icon name="plus" />
          </span>
          {translate('members.addAgent')}
        </button>
      }
    >
      <MenuLabel>{translate('members.addTo', { name: channel.name })}</MenuLabel>
      {candidates.map((agent) => (
        <MenuItem
          key={agent.id}
          lead={<AgentAvatar agentId={agent.id} size={16} still />}
          onSelect={() => void add(agent)}
        >
          {agent.name}
        </MenuItem>
      ))}
    </Menu>
  );
}

function PersonRow({ userId }: { userId: string }) {
  const human = useHumansIndex().byId.get(userId);
  const isMe = useStore((state) => state.profile?.user.id === userId);
  const myName = useMyDisplayName();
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

interface RemoveDialogProps {
  agent: Agent;
  channel: Channel;
  onClose: () => void;
}

function RemoveAgentDialog({ agent: { id, name }, channel, onClose }: RemoveDialogProps) {
  const [busy, setBusy] = useState(false);
  const words = { name, channel: channel.name };
  const remove = async () => {
    setBusy(true);
    try {
      await removeAgentFromChannel(channel.id, id);
      showToast({ tone: 'ok', title: translate('members.removedToast', words) });
      onClose();
    } catch (failure) {
      failed(translate('members.removeFailed'), failure);
      setBusy(false);
    }
  };
  return (
    <ConfirmDialog
      mark="userMinus"
      title={translate('members.removeTitle', words)}
      confirm={translate('members.removeConfirm')}
      busy={busy}
      onClose={onClose}
      onConfirm={() => void remove()}
    >
      {translate('members.removeLead', words)}
    </ConfirmDialog>
  );
}

function DeleteChannelDialog({ channel: { id, name }, onClose }: { channel: Channel; onClose: () => void }) {
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const remove = async () => {
    setBusy(true);
    setError(null);
    try {
      await removeChannel(id);
      showToast({ tone: 'ok', title: translate('chanDel.done', { name }) });
    } catch (failure) {
      setError(errorText(failure));
      setBusy(false);
    }
  };
  return (
    <DangerConfirmDialog
      title={translate('chanDel.title', { name })}
      lead={translate('chanDel.lead')}
      items={[
        { icon: 'send', title: translate('chanDel.itemMessages') },
        { icon: 'thread', title: translate('chanDel.itemThreads') },
        { icon: 'users', title: translate('chanDel.itemAgents') },
      ]}
      confirmName={name}
      confirmLabel={translate('chanDel.confirm')}
      busy={busy}
      error={error}
      onConfirm={() => void remove()}
      onCancel={onClose}
    />
  );
}

interface ChannelMenuProps {
  channel: Channel;
  onEdit: () => void;
  onDelete: () => void;
}

function ChannelMenu({ channel, onEdit, onDelete }: ChannelMenuProps) {
  return (
    <Menu
      align="end"
      trigger={<IconButton icon="more" label={translate('d1.channelMore')} tipSide="bottom" />}
    >
      <MenuItem icon="edit" onSelect={onEdit}>
        {translate('chanEdit.button')}
      </MenuItem>
      {!isGeneralChannelName(channel.name) && (
        <>
          <MenuSeparator />
          <MenuItem icon="trash" tone="danger" onSelect={onDelete}>
            {translate('chanDel.button')}
          </MenuItem>
        </>
      )}
    </Menu>
  );
}

function Members({ channel }: { channel: Channel }) {
  const [dialog, setDialog] = useState<'edit' | 'delete' | Agent | null>(null);
  const { agents, byId } = useAgentsIndex();
  const runs = useLiveRuns();
  const listed = channelAgents(channel, byId, runs);
  const people = channel.members.filter((member) => member.type === 'user');
  const close = () => setDialog(null);
  return (
    <section className="bw-panel" aria-label={translate('members.title')}>
      <header className="bw-panel-head">
        <PanelBackButton />
        <div className="bw-panel-titles">
          <h2 className="bw-panel-title">
            {translate('members.title')} <span className="member-count">{channel.members.length}</span>
          </h2>
        </div>
        {channel.kind === 'channel' && (
          <ChannelMenu
            channel={channel}
            onEdit={() => setDialog('edit')}
            onDelete={() => setDialog('delete')}
          />
        )}
        <IconButton
          icon="x"
          label={translate('close')}
          shortcut="esc"
          tipSide="bottom"
          onClick={closePanel}
        />
      </header>
      <div className="bw-panel-body bw-scroll members">
        <Heading aside={<span className="member-count">{listed.length}</span>}>
          {translate('members.agentsLabel')}
        </Heading>
        <Group>
          {listed.map((agent) => (
            <AgentRow
              key={agent.id}
              agent={agent}
              run={runs.get(agent.id)}
              channel={channel}
              onRemove={() => setDialog(agent)}
            />
          ))}
          {channel.kind === 'channel' && <AddAgent channel={channel} agents={withoutGuide([...agents])} />}
        </Group>
        {people.length > 0 && (
          <>
            <Heading aside={<span className="member-count">{people.length}</span>}>
              {translate('members.peopleLabel')}
            </Heading>
            <Group>
              {people.map(({ id }) => (
                <PersonRow key={id} userId={id} />
              ))}
            </Group>
          </>
        )}
        {listed.length > 0 && !isAgentPairDm(channel) && (
          <ContextSection channel={channel} threadRootId={null} />
        )}
      </div>
      {dialog === 'edit' && <ChannelEditDialog channel={channel} onClose={close} />}
      {dialog === 'delete' && <DeleteChannelDialog channel={channel} onClose={close} />}
      {typeof dialog === 'object' && dialog && (
        <RemoveAgentDialog agent={dialog} channel={channel} onClose={close} />
      )}
    </section>
  );
}

/** Disappears together with its channel. */
export function ChannelMembersPanel({ channelId }: { channelId: string }) {
  const channel = useStore((state) => state.channels.find((entry) => entry.id === channelId));
  return channel ? <Members channel={channel} /> : null;
}
