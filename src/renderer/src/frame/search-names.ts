/*
 * Builds the name lookups that the search uses for its rows and previews. The functions read the
 * maps passed to `searchNames`, so different maps need a new call.
 */
import type { Agent } from '@/lib/records/agents';
import type { Channel, Message } from '@/lib/records/messages';
import type { Human } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { conversationTitle } from '@/rules/conversation-title';
import { dmAgentId, isAgentPairDm } from '@/ui/people';

/** Looks up the current names of people, agents and conversations. */
export interface SearchNames {
  author: (message: Message) => string;
  place: (channel: Channel | undefined) => string;
  human: (id: string | null) => Human | undefined;
}

export function searchNames(
  myId: string | undefined,
  agents: ReadonlyMap<string, Agent>,
  humans: ReadonlyMap<string, Human>,
): SearchNames {
  const agentName = (id: string | null | undefined) => agents.get(id ?? '')?.name;
  return {
    // The viewer's own messages show the word for "you". For an agent, the current name wins over
    // the one stored in the message, so a rename shows up on old messages too.
    author: ({ author }) => {
      if (author.type === 'user' && author.id === myId) return translate('ars.you');
      return (author.type === 'agent' && agentName(author.id)) || author.name || '';
    },
    place: (channel) => {
      if (!channel) return '';
      if (isAgentPairDm(channel)) {
        // An agent missing from the map appears as "?", so the pair title always has two sides.
        const [a, b] = channel.members.map((member) => agentName(member.id) ?? '?');
        return translate('nav.pair', { a, b });
      }
      return conversationTitle(channel, agentName(dmAgentId(channel)));
    },
    human: (id) => humans.get(id ?? ''),
  };
}
