import { Icon } from 'bolm-ui/icon';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { useTimeText } from '@/runs/clock';
import { openAgentColumn } from '@/store/panels';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatDayTime } from '@/ui/dates';
import { HumanAvatar } from '@/ui/human-avatar';
import { useKnownAgents } from '@/ui/known-agents';
import { useHumansIndex } from '@/ui/people';
import type { RowLook } from './message-row-props';

function AgentAuthor({ id, name }: { id: string; name: string }) {
  const state = useStore(({ agents }) => agents.find((agent) => agent.id === id)?.status.state);
  const pulse = useStore(({ pulses }) => pulses[id] ?? 0);
  return (
    <button type="button" className="msg-author" onClick={() => openAgentColumn(id)}>
      <AgentAvatar agentId={id} size={18} still state={state} pulse={pulse} />
      <b>{name}</b>
    </button>
  );
}

function useAuthor({ id, name }: Message['author']) {
  const agent = useKnownAgents().byId.get(id ?? '');
  const human = useHumansIndex().byId.get(id ?? '');
  return { agent, human, name: agent?.name ?? human?.name ?? name ?? '' };
}

/** The day and time of a message for screen readers. Sighted people see the day further up and the time on hover. */
export const SpokenTime = ({ at }: { at: string }) => (
  <span className="msg-at bw-sr">{useTimeText(() => formatDayTime(at))}</span>
);

interface SpokenAuthorProps {
  message: Pick<Message, 'author' | 'created_at'>;
  own: boolean;
}

/** Names the author and time for screen readers, since sighted people see the author from the message's side. */
export function SpokenAuthor({ message, own }: SpokenAuthorProps) {
  const { name } = useAuthor(message.author);
  const who = own ? translate('chat.you') : name;
  return (
    <>
      {who && <span className="msg-by bw-sr">{`${who}:`}</span>}
      <SpokenTime at={message.created_at} />
    </>
  );
}

/** Names the author under the last message of a group. */
export function MessageAuthor({ author, look }: { author: Message['author']; look: RowLook }) {
  const { agent, human, name } = useAuthor(author);
  if (agent) return <AgentAuthor id={agent.id} name={name} />;
  const avatar = () => {
    if (look === 'human') return <HumanAvatar human={human} name={author.name} size={18} />;
    if (author.type === 'system') return <Icon name="bolt" size={14} />;
    return <AgentAvatar agentId={author.id} size={18} still />;
  };
  return (
    // `SpokenAuthor` names the author for screen readers.
    <span className="msg-author" aria-hidden>
      {avatar()}
      <b>{name}</b>
    </span>
  );
}
