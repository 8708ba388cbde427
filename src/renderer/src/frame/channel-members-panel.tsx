/*
 * Renders the side panel that lists the agents and people of a conversation and lets the person
 * add or remove agents, or edit or delete the channel. The outer component looks the channel up in
 * the store by its id, and everything below works on that record. Rows and menus only report what
 * was chosen; a single state in the panel decides which dialog is open. Adding an agent is the
 * exception: it starts at once, without a dialog.
 */
import { Group } from 'bolm-ui/group';
import { Heading } from 'bolm-ui/heading';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { ListRow } from 'bolm-ui/list-row';
import { Menu, MenuItem, MenuLabel, MenuSeparator } from 'bolm-ui/menu';
import { Spinner } from 'bolm-ui/spinner';
import { useState } from 'react';
import { ContextSection } from '@/context-usage/context-section';
import { isGeneralChannelName } from '@/lib/channel-names';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { conversationTitle } from '@/rules/conversation-title';
import { withoutGuide } from '@/store/agents/agents';
import { addAgentToChannel } from '@/store/conversations/channels';
import { closePanel } from '@/store/panels';
import { channelInPlace } from '@/store/place/visibility';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ChannelEditDialog } from '@/ui/channel-edit-dialog';
import { PanelBackButton } from '@/ui/panel-back-button';
import { dmAgentId, isAgentPairDm, useAgentsIndex } from '@/ui/people';
import { toastFailure } from '@/ui/use-request';
import { useLiveRuns } from './agent-doing';
import { AgentRow, PersonRow } from './channel-member-rows';
import { channelAgents } from './channel-members';
import { DeleteChannelDialog, RemoveAgentDialog } from './channel-members-dialogs';
import './channel-texts';
import './channel-members-panel.css';

/**
 * Splits the agents that aren't members into those being added, shown as rows with a spinner, and
 * those still on offer. With agents a, b and c, member a and b being added, `others` is b and c,
 * the spinner row is b and the menu offers c.
 */
function AddAgent({ channel, agents }: { channel: Channel; agents: readonly Agent[] }) {
  // Ids of the agents whose request is still running. It is a list, because the menu stays usable
  // and a second agent can be added before the first is done.
  const [adding, setAdding] = useState<readonly string[]>([]);
  const members = new Set(channel.members.map((member) => member.id));
  // An agent leaves this list as soon as the channel counts it as a member, so its spinner row
  // goes even if the request hasn't returned yet, and it isn't listed twice.
  const others = agents.filter((agent) => !members.has(agent.id));
  const candidates = others.filter((agent) => !adding.includes(agent.id));
  const add = async ({ id }: Agent) => {
    // Builds on the latest state and not on the `adding` of this render, or overlapping additions
    // would overwrite each other's ids.
    setAdding((all) => [...all, id]);
    // The failure is caught here, so the next line runs in any case. Otherwise the agent would
    // keep its spinner and never be offered again.
    await addAgentToChannel(channel.id, id).catch((failure) => toastFailure('members.addFailed', failure));
    // After a failure the agent is back in the menu and can be tried again.
    setAdding((all) => all.filter((each) => each !== id));
  };
  return (
    <>
      {others
        .filter((agent) => adding.includes(agent.id))
        .map((agent) => (
          <ListRow
            key={agent.id}
            variant="item"
            lead={<AgentAvatar agentId={agent.id} size={32} still />}
            title={agent.name}
            end={<Spinner size={14} />}
          />
        ))}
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
    </>
  );
}

interface ChannelMenuProps {
  channel: Channel;
  onEdit: () => void;
  onDelete: () => void;
}

/**
 * The general channel is recognised by its name and gets no delete item, nor the separator above
 * it. The parent shows this menu only for conversations of the kind 'channel'.
 */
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
  // The two words stand for the dialogs about the channel, and an agent stands for the dialog that
  // removes it. One state for all three means that two can't be open at once. As `typeof null` is
  // 'object' too, the check for an agent further down must also exclude null.
  const [dialog, setDialog] = useState<'edit' | 'delete' | Agent | null>(null);
  const { agents, byId } = useAgentsIndex();
  const runs = useLiveRuns();
  // The count beside the agents' heading is the length of this list, so it matches the rows. The
  // count in the panel's title takes all entries of `channel.members` instead.
  const listed = channelAgents(channel, byId, runs);
  // Without people the whole group is left out, heading included, whereas the agents' heading
  // stays even when it counts 0.
  const people = channel.members.filter((member) => member.type === 'user');
  const close = () => setDialog(null);
  // True when the panel belongs to another conversation than the one in place. The header then
  // names the conversation, since the title alone wouldn't tell whose members these are.
  const isAway = useStore((state) => channelInPlace(state) !== channel.id);
  return (
    <section className="bw-panel" aria-label={translate('members.title')}>
      <header className="bw-panel-head">
        <PanelBackButton />
        <div className="bw-panel-titles">
          <h2 className="bw-panel-title">
            {translate('members.title')} <span className="member-count">{channel.members.length}</span>
          </h2>
          {isAway && (
            <p className="bw-panel-sub member-place">
              {conversationTitle(channel, byId.get(dmAgentId(channel) ?? '')?.name)}
            </p>
          )}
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

/** Renders nothing once its channel no longer exists. */
export function ChannelMembersPanel({ channelId }: { channelId: string }) {
  // Looks the record up by id instead of receiving it as a prop, so that the panel follows a
  // changed name or member list in the store.
  const channel = useStore((state) => state.channels.find((entry) => entry.id === channelId));
  return channel ? <Members channel={channel} /> : null;
}
