/*
 * Renders a matter's stations as an ordered list, in the order given. Each entry shows its agents,
 * place, time, last message as plain text and number of messages. Which station is open is decided
 * by the parent: a click only reports the station through `onOpen`, and `openId` comes back to
 * mark it.
 */
import { AvatarStack } from 'bolm-ui/avatar';
import { markdownToPlainText } from '@/lib/plain-text';
import type { BoardStation } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatRelative } from '@/ui/dates';
import { type BoardNames, useColleagueName } from './names';
import { StationPlace, stationPlace } from './stations';

/**
 * Further agents of a station are left out without a count.
 */
const MOST_AVATARS = 4;

interface HistoryChainProps {
  stations: BoardStation[];
  names: BoardNames;
  /**
   * Null marks no entry. For the others, `aria-current` becomes undefined and not false, so the
   * attribute is missing altogether.
   */
  openId: string | null;
  onOpen: (station: BoardStation) => void;
}

/** Lists the places where a matter was discussed. */
export function HistoryChain({ stations, names, openId, onOpen }: HistoryChainProps) {
  const colleagueName = useColleagueName();
  // Names the author of the last message. For an agent, the name from `names` comes before the one
  // stored in the station, and '…' stands in if both are missing. For a user, no colleague's name
  // means the person themselves. Any other type counts as the system.
  const authorName = ({ last_author: { type, id, name } }: BoardStation): string => {
    if (type === 'agent') return names.agents(id ? [id] : [])[0] ?? name ?? '…';
    return type === 'user' ? (colleagueName(id, name) ?? translate('board.you')) : translate('board.system');
  };
  if (stations.length === 0) return <p className="bd-quiet">{translate('board.historyEmpty')}</p>;
  return (
    <ol className="bd-chain">
      {stations.map((station) => (
        <li key={station.id}>
          <button
            type="button"
            className="bd-chain-open"
            aria-label={stationPlace(station, names)}
            aria-current={station.id === openId || undefined}
            onClick={() => onOpen(station)}
          />
          <div className="bd-chain-top">
            {station.agent_ids.length > 0 && (
              <AvatarStack>
                {station.agent_ids.slice(0, MOST_AVATARS).map((id) => (
                  <AgentAvatar key={id} agentId={id} size={18} still />
                ))}
              </AvatarStack>
            )}
            <span className="bd-chain-place">
              <StationPlace station={station} names={names} />
            </span>
            <small>{formatRelative(station.last_at)}</small>
          </div>
          <p className="bd-chain-text">
            <b>{authorName(station)}:</b> {markdownToPlainText(station.last_text)}
          </p>
          <small>{translate('board.messages', { n: station.count })}</small>
        </li>
      ))}
    </ol>
  );
}
