import { useMemo } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { BoardCard } from '@/lib/records/board';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { humanizeName } from '@/triggers/module-names';
import { useKnownAgents } from '@/ui/known-agents';
import { isAgentPairDm, useHumansIndex } from '@/ui/people';

type Agents = ReadonlyMap<string, Agent>;

/** The service's description of a conversation, used if the conversation isn't in the store. */
interface Conversation {
  channel_id: string | null;
  channel_kind?: Channel['kind'];
  channel_name?: string | null;
}

function channelPlaceName(
  channel: Channel | undefined,
  { channel_kind, channel_name }: Conversation,
  agents: Agents,
): string {
  const name = channel?.name || channel_name || '…';
  if ((channel?.kind ?? channel_kind) !== 'dm') return `#${name}`;
  const known = (channel?.members ?? []).flatMap(({ type, id }) =>
    type === 'agent' ? (agents.get(id)?.name ?? []) : [],
  );
  const [a, b] = known;
  if (channel && isAgentPairDm(channel) && b) return translate('board.place.agents', { a, b });
  return translate('board.place.dm', { name: a ?? name });
}

/** Lists the first two names and the number of the others. */
export function agentNamesText(names: readonly string[]): string {
  if (names.length <= 2) return names.join(` ${translate('board.and')} `);
  return `${names.slice(0, 2).join(', ')} +${names.length - 2}`;
}

/** Removes the "#" from a channel's name, for use beside an icon that already shows it. */
export const withoutHash = (place: string): string => place.replace(/^#/, '');

/** Returns a function that names the author of a message. It returns null for the current person. */
export function useColleagueName() {
  const humans = useHumansIndex().byId;
  const myId = useStore((state) => state.profile?.user.id);
  return (id: string | null, name: string | null): string | null =>
    id && id !== myId ? (humans.get(id)?.name ?? name) : null;
}

/** Returns functions for the current names of agents, modules, conversations and places. */
export function useBoardNames() {
  const channels = useStore((state) => state.channels);
  const modules = useStore((state) => state.moduleNames);
  const agents = useKnownAgents().byId;
  return useMemo(() => {
    const byId = new Map(channels.map((channel) => [channel.id, channel]));
    const channelName = (where: Conversation) =>
      channelPlaceName(byId.get(where.channel_id ?? ''), where, agents);
    const moduleName = (id: string) => modules[id] ?? humanizeName(id);
    return {
      module: moduleName,
      agents: (ids: readonly string[]): string[] => ids.flatMap((id) => agents.get(id)?.name ?? []),
      channel: (id: string | null) => byId.get(id ?? ''),
      channelName,
      place: ({ place }: BoardCard): string => {
        const text = channelName(place);
        const module = place.event_module;
        if (place.kind === 'event' && module)
          return translate('board.place.event', {
            place: text,
            module: moduleName(module),
          });
        return place.kind === 'thread' ? translate('board.place.thread', { place: text }) : text;
      },
    };
  }, [channels, modules, agents]);
}

export type BoardNames = ReturnType<typeof useBoardNames>;
