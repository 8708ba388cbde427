import { DeliveryBadge, type DeliveryView } from 'bolm-ui/chat/delivery';
import type { CSSProperties } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Channel, Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { topicLabel } from '@/rules/labels';
import { openRunPanel } from '@/store/agents/runs';
import { pickThreadLabel } from '@/store/inbox/labels';
import { openThreadsView } from '@/store/panels';
import { topicColor } from './topic-color';

/**
 * Returns the agents that an agent's message in a channel mentions. The list is empty if the agent passed work on
 * without a mention. Null for all other messages.
 */
export function relayRecipients(
  { author, mentions, meta }: Message,
  channelKind: Channel['kind'],
  agents: ReadonlyMap<string, Agent>,
): Agent[] | null {
  if (author.type !== 'agent' || channelKind !== 'channel') return null;
  const named = (mentions ?? []).flatMap((id) => (id === author.id ? [] : (agents.get(id) ?? [])));
  return named.length > 0 || Number(meta?.hop) >= 1 ? named : null;
}

function openLabel(label: string): void {
  openThreadsView();
  pickThreadLabel(label);
}

interface MessageTagsProps {
  message: Message;
  recipients: readonly Agent[] | null;
  inThread: boolean;
  delivery: DeliveryView | null;
}

/** Shows the recipients, the topic and the delivery above the first message of a group. */
export function MessageTags({ message, recipients, inThread, delivery }: MessageTagsProps) {
  const label = topicLabel(message);
  // The full label: the one that is shown may be shortened.
  const topic = message.meta?.topic_label ?? '';
  const hop = message.meta?.hop;
  const hops = typeof hop === 'number' && hop > 0 && !inThread ? hop : 0;
  if (!recipients && !label && !hops && !delivery) return null;
  const runId = delivery?.items.find((item) => item.runId)?.runId;
  return (
    <div className="msg-tags">
      {recipients && recipients.length > 0 && (
        <span>
          {translate('d1.to')} <b>{recipients.map((agent) => agent.name).join(', ')}</b>
        </span>
      )}
      {label && (
        <button
          type="button"
          className="msg-topic"
          style={{ '--topic': topicColor(label) } as CSSProperties}
          title={translate('threads.showLabel', { label: topic })}
          onClick={(event) => {
            event.stopPropagation();
            openLabel(topic);
          }}
        >
          {label}
        </button>
      )}
      {recipients?.length === 0 && <span>{translate('chat.agentToAgent')}</span>}
      {hops > 0 && <span className="msg-hop">HOP {hops}</span>}
      {delivery && (
        <DeliveryBadge delivery={delivery} onClick={runId ? () => openRunPanel(runId) : undefined} />
      )}
    </div>
  );
}
