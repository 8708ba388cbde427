/*
 * Names conversations by looking them up in the store's channels and the known agents. The hook
 * reads both during rendering, so the function it returns can be called later, in loops or after
 * conditions, where a hook couldn't.
 */
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { useKnownAgents } from '@/ui/known-agents';
import { dmAgentId } from '@/ui/people';

/** Returns a function that names a conversation within a sentence; null if the person can't see it. */
export function useChannelLabel(): (channelId: string) => string | null {
  const channels = useStore((state) => state.channels);
  const { byId } = useKnownAgents();
  return (channelId) => {
    const channel = channels.find((each) => each.id === channelId);
    if (!channel) return null;
    if (channel.kind === 'channel') return `#${channel.name}`;
    const nameOf = (id: string) => byId.get(id)?.name ?? '?';
    const agentId = dmAgentId(channel);
    if (agentId) return translate('activity.dmWith', { name: nameOf(agentId) });
    // Without a single agent to name, the agents among the members are joined, such as `A ⇄ B`.
    return channel.members
      .filter(({ type }) => type === 'agent')
      .map(({ id }) => nameOf(id))
      .join(' ⇄ ');
  };
}
