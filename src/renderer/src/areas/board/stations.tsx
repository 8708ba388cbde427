import { Fragment, type ReactNode } from 'react';
import type { BoardStation } from '@/lib/records/board';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { AgentLink } from '@/ui/agent-link';
import { PlaceLink } from '@/ui/place-link';
import type { BoardNames } from './names';

/** Returns how a station opens: as a thread, as a direct message with a composer, or only to be read. */
export function stationOpenKind(
  { thread_root_id }: BoardStation,
  channel: Channel | undefined,
): 'thread' | 'dm' | 'open' {
  if (!channel) return 'open';
  if (thread_root_id) return 'thread';
  return channel.kind === 'dm' && channel.members.some(({ type }) => type !== 'agent') ? 'dm' : 'open';
}

/** Returns the ids of the agents that a thread's title names: none in a direct message, where they are obvious. */
function threadAgents(station: BoardStation, names: BoardNames): string[] {
  const kind = names.channel(station.channel_id)?.kind ?? station.channel_kind;
  return kind === 'dm' ? [] : station.agent_ids.filter((id) => names.agents([id]).length > 0);
}

const separator = (at: number, count: number): string => {
  if (at === 0) return '';
  return at === count - 1 ? ` ${translate('board.and')} ` : ', ';
};

export function stationPlace(station: BoardStation, names: BoardNames): string {
  const place = names.channelName(station);
  if (!station.thread_root_id) return place;
  const agents = names.agents(threadAgents(station, names));
  if (agents.length === 0) return translate('board.place.threadIn', { place });
  const list = agents.map((name, i) => separator(i, agents.length) + name).join('');
  return translate('board.place.threadWith', { place, names: list });
}

const PLACE = '\ue000';
const NAMES = '\ue001';

/** Renders the text of `stationPlace` with links to the place and its agents. */
export function StationPlace({ station, names }: { station: BoardStation; names: BoardNames }): ReactNode {
  const { channel_id: channelId, thread_root_id: rootId, first_message_id: firstId } = station;
  const place = (
    <PlaceLink channelId={channelId} messageId={rootId ?? firstId}>
      {names.channelName(station)}
    </PlaceLink>
  );
  if (!rootId) return place;
  const agents = threadAgents(station, names);
  const text =
    agents.length > 0
      ? translate('board.place.threadWith', { place: PLACE, names: NAMES })
      : translate('board.place.threadIn', { place: PLACE });
  const links = agents.map((id, i) => (
    <Fragment key={id}>
      {separator(i, agents.length)}
      <AgentLink agentId={id}>{names.agents([id])}</AgentLink>
    </Fragment>
  ));
  return text
    .split(/([\ue000\ue001])/)
    .map((part, i) => <Fragment key={i}>{part === PLACE ? place : part === NAMES ? links : part}</Fragment>);
}
