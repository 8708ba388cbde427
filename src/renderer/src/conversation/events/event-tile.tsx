import { SystemTile } from 'bolm-ui/chat/system-tile';
import type { ReactNode } from 'react';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { openAgentColumn } from '@/store/panels';
import { formatClock, formatDayTime } from '@/ui/dates';
import { useKnownAgents } from '@/ui/known-agents';
import { SpokenTime } from '../message/message-author';

interface EventTileProps {
  message: Message;
  icon: string;
  name: string;
  /** Whether the event waits for the person. */
  waiting?: boolean;
  /** The agent that the event is about. */
  agentId?: string | null;
  children: ReactNode;
}

/** Frames an event that an agent or the service reports, with its name, agent and time. */
export function EventTile({ message, icon, name, waiting, agentId, children }: EventTileProps) {
  const agent = useKnownAgents().byId.get(agentId ?? '');
  return (
    <div id={`msg-${message.id}`} className="msg msg-event">
      <SpokenTime at={message.created_at} />
      <SystemTile
        icon={icon}
        title={name}
        tone={waiting ? 'waiting' : undefined}
        detail={
          agent && (
            <button type="button" onClick={() => openAgentColumn(agent.id)}>
              {translate('trigger.for', { name: agent.name })}
            </button>
          )
        }
        time={formatClock(message.created_at)}
        timeTitle={formatDayTime(message.created_at)}
      >
        {children}
      </SystemTile>
    </div>
  );
}
