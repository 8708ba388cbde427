/*
 * Lists the facts about a card as labelled rows: its place, its agents, who updated it and when,
 * and the cards merged into it. The rows for agents and merged cards are left out when there are
 * none. The status row joins the texts of `updatedText` and `writtenBy`, and the place is a button
 * that hands control back through `onGo`.
 */
import { Icon } from 'bolm-ui/icon';
import type { BoardCard } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { FactList } from '@/ui/area/area-lines';
import { formatRelative } from '@/ui/dates';
import { cardAgentIds } from './cards';
import { type BoardNames, useBoardNames, withoutHash } from './names';

/**
 * Limits the pictures only; the names of further agents still follow in the text.
 */
const MOST_AVATARS = 4;

/**
 * For an agent's update it names the agents of the card, since `updated_by` holds just the kind of
 * author. If no names come out, '…' fills the gap. Other values, a missing one included, count as
 * an update by rule.
 */
function writtenBy({ updated_by, agent_ids }: BoardCard, names: BoardNames): string {
  switch (updated_by) {
    case 'agent':
      return translate('board.detail.by.agent', { names: names.agents(agent_ids).join(', ') || '…' });
    case 'user':
      return translate('board.detail.by.user');
    case 'refresh':
    case 'router':
      return translate('board.detail.by.refresh');
    default:
      return translate('board.detail.by.rule');
  }
}

export const updatedText = ({ updated_at }: BoardCard): string =>
  updated_at ? translate('board.detail.updated', { when: formatRelative(updated_at) }) : '';

export function CardFacts({ card, onGo }: { card: BoardCard; onGo: () => void }) {
  const names = useBoardNames();
  const agents = cardAgentIds(card);
  const merged = card.merged ?? [];
  // A card without a date gives an empty first part; filtering it out avoids a text that starts
  // with a comma.
  const status = [updatedText(card), writtenBy(card, names)].filter(Boolean).join(', ');
  // The name loses its hash because the icon next to it already shows one for channels.
  const place = (
    <button type="button" className="bd-place" onClick={onGo}>
      <Icon name={card.place.channel_kind === 'dm' ? 'user' : 'hash'} size={14} />
      {withoutHash(names.place(card))}
    </button>
  );
  const team = (
    <span className="bd-team">
      {agents.slice(0, MOST_AVATARS).map((id) => (
        <AgentAvatar key={id} agentId={id} size={16} still />
      ))}
      {names.agents(agents).join(', ')}
    </span>
  );
  return (
    <FactList
      rows={[
        [translate('arb.facts.place'), place],
        ...(agents.length > 0 ? [[translate('arb.facts.agents'), team] as const] : []),
        [translate('arb.facts.stand'), card.stale ? `${status} · ${translate('board.stale')}` : status],
        ...(merged.length > 0
          ? [[translate('arb.facts.merged'), merged.map(({ title }) => title).join(', ')] as const]
          : []),
      ]}
    />
  );
}
