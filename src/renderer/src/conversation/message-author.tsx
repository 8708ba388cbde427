/*
 * Shows the avatar and name of a message's author. A known agent becomes a button that opens its
 * column, with its current state and pulse from the store. Other authors get plain text, including
 * agents that are no longer or not yet known.
 */
import { Icon } from 'bolm-ui/icon';
import type { Message } from '@/lib/records/messages';
import { openAgentColumn } from '@/store/panels';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { HumanAvatar } from '@/ui/human-avatar';
import { useKnownAgents } from '@/ui/known-agents';
import { useHumansIndex } from '@/ui/people';
import type { RowLook } from './stream-rows';

function AgentAuthor({ id, name }: { id: string; name: string }) {
  // Selects only this agent's state, so changes to other agents don't render the button again.
  const state = useStore(({ agents }) => agents.find((agent) => agent.id === id)?.status.state);
  const pulse = useStore(({ pulses }) => pulses[id] ?? 0);
  return (
    <button type="button" className="msg-author" onClick={() => openAgentColumn(id)}>
      <AgentAvatar agentId={id} size={18} still state={state} pulse={pulse} />
      <b>{name}</b>
    </button>
  );
}

/** Under the last message of a group: who wrote it. */
export function MessageAuthor({ author, look }: { author: Message['author']; look: RowLook }) {
  // Both lookups stand before the early return, as React needs the same hooks in the same order on
  // each render.
  const agent = useKnownAgents().byId.get(author.id ?? '');
  const human = useHumansIndex().byId.get(author.id ?? '');
  if (agent) return <AgentAuthor id={agent.id} name={agent.name} />;
  // The name in the index goes before the one that the message carries, which still serves for
  // people who aren't in it.
  const name = human?.name ?? author.name ?? '';
  const avatar = () => {
    if (look === 'human') return <HumanAvatar human={human} name={author.name} size={18} />;
    if (author.type === 'system') return <Icon name="bolt" size={14} />;
    return <AgentAvatar agentId={author.id} size={18} still />;
  };
  return (
    <span className="msg-author">
      {avatar()}
      <b>{name}</b>
    </span>
  );
}
