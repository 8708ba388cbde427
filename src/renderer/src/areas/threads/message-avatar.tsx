/*
 * Chooses the picture of a message by the type of its author; types other than agent and user get
 * an info icon.
 */
import { Icon } from 'bolm-ui/icon';
import type { Message } from '@/lib/records/messages';
import { AgentAvatar } from '@/ui/agent-avatar';
import { HumanAvatar } from '@/ui/human-avatar';
import { useHumansIndex } from '@/ui/people';

export function MessageAvatar({ message: { author }, size }: { message: Message; size: number }) {
  // Looked up before the type is checked, because React needs the same hooks in every render.
  const human = useHumansIndex().byId.get(author.id ?? '');
  if (author.type === 'agent') return <AgentAvatar agentId={author.id} size={size} still />;
  if (author.type === 'user') return <HumanAvatar human={human} name={author.name} size={size} />;
  return (
    <span className="thr-system" style={{ width: size, height: size }}>
      <Icon name="info" size={Math.round(size * 0.7)} />
    </span>
  );
}
