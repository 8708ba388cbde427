/*
 * Draws one candidate of the merge list as an option, with its title, a line of facts and, for
 * suggestions, why it may belong to the same matter. The row keeps no state and takes no focus:
 * pressing the mouse on it is prevented from moving the focus out of the search field, where the
 * keys are handled.
 */
import { Icon } from 'bolm-ui/icon';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatRelative } from '@/ui/dates';
import { typesetText } from '@/ui/typeset-text';
import type { MergeCandidate } from './merge-score';
import type { BoardNames } from './names';

interface MergeRowProps {
  id: string;
  candidate: MergeCandidate;
  names: BoardNames;
  withReasons: boolean;
  active: boolean;
  picked: boolean;
  onPoint: () => void;
  onPick: () => void;
  /**
   * Called on a double click, but only if the row is picked by then, which its first click
   * normally sees to.
   */
  onMerge: () => void;
}

/**
 * Leaves out empty parts, so an unknown place or agent doesn't produce two separators in a row.
 */
const joined = (parts: string[]) => parts.filter(Boolean).join(' · ');
/**
 * Four names A, B, C and D become "A, B +2". The row's tooltip lists them in full.
 */
const shortNames = (names: string[]) =>
  names.slice(0, 2).join(', ') + (names.length > 2 ? ` +${names.length - 2}` : '');

export function MergeRow(props: MergeRowProps) {
  const { id, candidate, names, withReasons, active, picked, onPoint, onPick, onMerge } = props;
  const { card, reasons } = candidate;
  const place = names.place(card);
  // Agents without a known name are missing here, while the avatar goes by the first id and is
  // drawn regardless.
  const agents = names.agents(card.agent_ids);
  const state = translate(`board.col.${card.state}`);
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the search field has the focus and handles every key
    // biome-ignore lint/a11y/useFocusableInteractive: the search field keeps the focus
    <div
      role="option"
      id={id}
      className="bd-merge-row"
      aria-selected={picked}
      data-active={active || undefined}
      onPointerMove={onPoint}
      onMouseDown={(event) => event.preventDefault()}
      onClick={onPick}
      onDoubleClick={() => picked && onMerge()}
    >
      {card.agent_ids[0] ? (
        <AgentAvatar agentId={card.agent_ids[0]} size={20} still lazy />
      ) : (
        <Icon name="board" size={16} />
      )}
      <div className="bd-merge-words">
        <p>{typesetText(card.title)}</p>
        <small title={joined([place, agents.join(', ')])}>
          {joined([state, place, shortNames(agents), formatRelative(card.updated_at)])}
        </small>
        {withReasons && (
          <small className="bd-merge-why">
            {joined(reasons.slice(0, 2).map((reason) => translate(`board.merge.reason.${reason}`)))}
          </small>
        )}
      </div>
      {picked && <Icon name="check" size={16} />}
    </div>
  );
}
