/*
 * Draws the button that opens a message's thread, with the number of replies, the agents' names as
 * its title and a short stack of avatars. The number comes from the message itself, while the
 * agents are looked up by id among the known ones, so the two needn't match.
 */
import { AvatarStack } from 'bolm-ui/avatar';
import { RepliesButton } from 'bolm-ui/chat/hover-bar';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { openThread } from '@/store/conversations/threads';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { useKnownAgents } from '@/ui/known-agents';

const MOST_AVATARS = 4;

export const repliesText = (count: number): string =>
  count === 1 ? translate('chat.reply1') : translate('chat.replies', { n: count });

/** Shows how many replies a message has, and opens its thread. */
export function Replies({ message }: { message: Message }) {
  const { byId } = useKnownAgents();
  const isOpen = useStore((state) => state.openThreadId === message.id);
  const count = message.reply_count ?? 0;
  if (count <= 0) return null;
  // An unknown id maps to an empty array, which `flatMap` drops: three ids with one unknown leave
  // two agents. With six agents, the title names six and the stack shows four.
  const agents = (message.reply_agents ?? []).flatMap((id) => byId.get(id) ?? []);
  return (
    <RepliesButton
      label={repliesText(count)}
      title={
        agents.length > 0
          ? translate('chat.threadBy', { names: agents.map((agent) => agent.name).join(', ') })
          : undefined
      }
      avatars={
        agents.length > 0 && (
          <AvatarStack>
            {agents.slice(0, MOST_AVATARS).map((agent) => (
              <AgentAvatar key={agent.id} agentId={agent.id} size={18} still />
            ))}
          </AvatarStack>
        )
      }
      aria-expanded={isOpen}
      onClick={() => void openThread(message)}
    />
  );
}
