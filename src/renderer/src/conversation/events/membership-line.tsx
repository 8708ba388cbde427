/*
 * Renders the line about people and agents joining or leaving a channel. Its text comes from
 * membershipLineText, which gets lookups for names instead of the stores themselves. For a mention
 * of agents outside the channel, it also works out which of them are still missing and offers a
 * button to add each one.
 */
import { Button } from 'bolm-ui/button';
import { Tooltip } from 'bolm-ui/tooltip';
import type { Channel, Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { addAgentToChannel } from '@/store/conversations/channels';
import { useStore } from '@/store/state';
import { formatClock } from '@/ui/dates';
import { useKnownAgents } from '@/ui/known-agents';
import { useHumansIndex, useMyDisplayName } from '@/ui/people';
import { useRequest } from '@/ui/use-request';
import { membershipLineText, namedAgentIds } from './agent-event-rules';
import { SystemLine } from './system-line';

/** Says who joined or left the channel. Mentioned agents that aren't members can be added. */
export function MembershipLine({ message, channel }: { message: Message; channel: Channel }) {
  const { byId } = useKnownAgents();
  const humans = useHumansIndex();
  const myId = useStore((state) => state.profile?.user.id);
  const myName = useMyDisplayName();
  const { busy, run } = useRequest('members.addFailed');
  const { meta } = message;
  // The person's own id is resolved through their display name, other people through the index. An
  // unknown id gives undefined, and membershipLineText has to cope with that.
  const text = membershipLineText(
    meta?.kind,
    meta,
    {
      agentName: (id) => byId.get(id)?.name,
      agentSlug: (id) => byId.get(id)?.slug,
      humanName: (id) => (id === myId ? myName : humans.byId.get(id)?.name),
    },
    translate,
  );
  const notMember = meta?.kind === 'not_member';
  const isMember = (id: string) => channel.members.some((one) => one.type === 'agent' && one.id === id);
  // Members and agents that aren't known are both dropped. If a mention names a member, a known
  // outsider and a deleted agent, only the outsider gets a button. Since membership is read from
  // the current channel, a button disappears once its agent has joined.
  const missing = notMember
    ? namedAgentIds(meta).flatMap((id) => (isMember(id) ? [] : (byId.get(id) ?? [])))
    : [];
  // The message that mentioned the agents is passed along when one is added; anything but a string
  // counts as absent.
  const wake = typeof meta?.message_id === 'string' ? meta.message_id : undefined;
  // The busy value is the id of the agent being added. Its button shows the progress, and the
  // others are disabled until the request ends.
  return (
    <SystemLine
      id={message.id}
      icon={notMember ? 'at' : 'users'}
      title={formatClock(message.created_at)}
      actions={missing.map((agent) => (
        <Tooltip
          key={agent.id}
          label={translate('members.notMemberAddHint', { channel: channel.name, name: agent.name })}
        >
          <Button
            size="sm"
            variant="ghost"
            icon="plus"
            loading={busy === agent.id}
            disabled={busy !== null}
            onClick={() => void run(agent.id, () => addAgentToChannel(channel.id, agent.id, wake))}
          >
            {missing.length === 1
              ? translate('members.notMemberAdd')
              : translate('members.notMemberAddName', { name: agent.name })}
          </Button>
        </Tooltip>
      ))}
    >
      {text}
    </SystemLine>
  );
}
