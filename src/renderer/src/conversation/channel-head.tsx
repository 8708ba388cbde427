/*
 * Draws the head of a conversation in one of three forms: for two agents that talk to each other,
 * for a direct message with a known agent, and for everything else. `ChannelHead` chooses the
 * form, and each form fills the same `ChannelHeader`. Whether the agent column or the members
 * panel is open is read from the store, not kept here, so the buttons stay right when something
 * else opens or closes them. The form for two agents offers neither a call nor a menu.
 */
import { AvatarStack } from 'bolm-ui/avatar';
import { ChannelHeader } from 'bolm-ui/chat/channel-header';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { RuntimeBadge } from 'bolm-ui/runtime';
import { useChannelAgents } from '@/context-usage/context-actions';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { agentStateLabel, runtimeRunsLabel, translate } from '@/lib/texts/translate';
import { useAgentDoing } from '@/runs/use-agent-activity-line';
import { openAgentColumn, openMembersPanel } from '@/store/panels';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { dmAgentId, isAgentPairDm, useAgentsIndex } from '@/ui/people';
import { CallButton } from '@/voice/call-button';
import { ChannelMenu } from './channel-menu';

/**
 * Limits the faces, not the number beside them: a channel with 12 members shows 12 as its count
 * but at most five avatars.
 */
const MOST_AVATARS = 5;

function AgentHead({ agent, channel }: { agent: Agent; channel: Channel }) {
  // The presence of an entry counts, not its value. A channel in which nobody has typed has no
  // record at all, which the optional chaining turns into `false`.
  const typing = useStore((state) => state.typing[channel.id]?.[agent.id] !== undefined);
  const pulse = useStore((state) => state.pulses[agent.id] ?? 0);
  const open = () => openAgentColumn(agent.id);
  // The column can show other kinds of content, so the kind is compared as well as the id.
  const isOpen = useStore(({ agentCol }) => agentCol?.kind === 'agent' && agentCol.id === agent.id);
  // An agent that is switched off is labelled as off, whatever state its status still carries.
  const state = agent.is_active ? agentStateLabel(agent.status.state) : translate('agents.off');
  const activity = useAgentDoing(agent);
  // An activity counts only while the agent is active; otherwise its job is shown. If both are
  // empty, the description is the state alone, without the dot.
  const about = (agent.is_active && activity) || agent.job;
  return (
    <ChannelHeader
      lead={
        <button
          type="button"
          className="channel-face"
          aria-label={translate('chat.openProfile')}
          onClick={open}
        >
          <AgentAvatar
            agentId={agent.id}
            size={30}
            state={agent.status.state}
            typing={typing}
            pulse={pulse}
            interactive
          />
        </button>
      }
      title={agent.name}
      onTitle={open}
      badge={<RuntimeBadge id={agent.runtime ?? 'zavi'} label={runtimeRunsLabel(agent.runtime ?? 'zavi')} />}
      description={about ? `${state} · ${about}` : state}
      actions={
        <>
          {agent.is_active && (
            <CallButton
              target={{ kind: 'dm', channelId: channel.id, agentId: agent.id }}
              label={translate('voiceChat.openHint', { name: agent.name })}
            />
          )}
          <IconButton
            icon="info"
            label={translate('chat.openProfile')}
            tipSide="bottom"
            aria-expanded={isOpen}
            onClick={open}
          />
          <ChannelMenu channel={channel} />
        </>
      }
    />
  );
}

/** Returns the names of two agents that talk to each other; `?` for one that is no longer known. */
export function usePairNames(channel: Channel): { a: string; b: string } {
  const { byId } = useAgentsIndex();
  // Two fallbacks are at work: the inner one covers a member whose agent is unknown, the defaults
  // cover a missing member. With a single known member called Ada, the result is `{ a: 'Ada', b:
  // '?' }`.
  const [a = '?', b = '?'] = channel.members.slice(0, 2).map(({ id }) => byId.get(id)?.name ?? '?');
  return { a, b };
}

/**
 * `usePairNames` is a hook although it is called inside the JSX, so that call must not become
 * conditional.
 */
function PairHead({ channel }: { channel: Channel }) {
  const { byId } = useAgentsIndex();
  return (
    <ChannelHeader
      lead={
        <AvatarStack>
          {channel.members.map(({ id }) => (
            <AgentAvatar key={id} agentId={id} size={26} state={byId.get(id)?.status.state} />
          ))}
        </AvatarStack>
      }
      title={translate('nav.pair', usePairNames(channel))}
      description={translate('chat.agentToAgent')}
    />
  );
}

/**
 * Also serves a direct message whose agent isn't in the index, which is why the hash icon depends
 * on the channel's kind. Without agents, a plain icon replaces the avatars and there is no call
 * button.
 */
function PlaceHead({ channel }: { channel: Channel }) {
  const agents = useChannelAgents(channel);
  const membersOpen = useStore((state) => state.membersChannelId === channel.id);
  return (
    <ChannelHeader
      lead={channel.kind === 'channel' && <Icon name="hash" size={18} className="channel-hash" />}
      title={channel.name}
      description={channel.topic}
      memberCount={channel.members.length}
      membersLabel={`${translate('chat.members')}: ${channel.members.length}`}
      members={
        agents.length > 0 ? (
          <AvatarStack>
            {agents.slice(0, MOST_AVATARS).map((agent) => (
              <AgentAvatar key={agent.id} agentId={agent.id} size={22} still />
            ))}
          </AvatarStack>
        ) : (
          <Icon name="users" />
        )
      }
      membersOpen={membersOpen}
      onMembers={() => openMembersPanel(channel.id)}
      actions={
        <>
          {agents.length > 0 && (
            <CallButton
              target={{ kind: 'meeting', channelId: channel.id }}
              label={translate('voiceChat.meetingHint', { name: channel.name })}
            />
          )}
          <ChannelMenu channel={channel} />
        </>
      }
    />
  );
}

export function ChannelHead({ channel }: { channel: Channel }) {
  // Looked up before the branches below, because hooks must run in the same order on every render.
  const partner = useAgentsIndex().byId.get(dmAgentId(channel) ?? '');
  // Comes before the partner check, so that a conversation between two agents gets its own head
  // even if one of them was found as the partner.
  if (isAgentPairDm(channel)) return <PairHead channel={channel} />;
  if (partner) return <AgentHead agent={partner} channel={channel} />;
  return <PlaceHead channel={channel} />;
}
