/*
 * Names a conversation from the agents' current names where possible, then falls back to its
 * stored name.
 */
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { dmAgentId, isAgentPairDm } from '@/ui/people';

/** Returns the name of a conversation for the filter by place. */
export function placeName(channel: Channel | undefined, agents: ReadonlyMap<string, Agent>): string {
  if (!channel) return '?';
  if (channel.kind === 'channel') return `#${channel.name}`;
  const nameOf = (id: string | null | undefined) => agents.get(id ?? '')?.name;
  const partner = nameOf(dmAgentId(channel));
  if (partner) return translate('files.inDm', { name: partner });
  // Reached when the partner has no known name; a conversation that isn't between two agents then
  // keeps its stored name.
  if (!isAgentPairDm(channel)) return channel.name;
  // An unknown agent becomes '?', so the other name still shows.
  const [a, b] = channel.members.map(({ id }) => nameOf(id) ?? '?');
  return translate('files.inPair', { a, b });
}
