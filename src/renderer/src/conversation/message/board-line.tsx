/*
 * Turns a message that carries an event id in its meta into a button that opens the matching board
 * card. The id is looked up among the cards in the store, and the result decides both the title
 * and what a click hands on: the found card, or only the id when there is no such card.
 */
import { textOf } from 'bolm-ui/fields';
import { Icon } from 'bolm-ui/icon';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { boardCardBySession, openBoardCard } from '@/store/board';
import { useStore } from '@/store/state';
import { moduleDisplayName } from '@/triggers/module-names';

export const eventSessionOf = ({ author, meta }: Message): string | null =>
  author.type === 'user' ? null : textOf(meta?.event_session_id) || textOf(meta?.event_origin_id) || null;

/** Links to the board's card that the message is about, and shows that card's state. */
export function BoardLine({ message }: { message: Message }) {
  const eventId = eventSessionOf(message);
  // Runs before the early return, because React needs the same hooks on each render. The lookup is
  // therefore also called with a null id.
  const card = useStore((state) => boardCardBySession(state.boardCards, eventId));
  if (!eventId) return null;
  const { meta } = message;
  const title = card?.title ?? (textOf(meta?.event_title) || moduleDisplayName(textOf(meta?.event_module)));
  return (
    <button
      type="button"
      className="msg-board"
      title={translate('board.openCard', { title })}
      onClick={() => openBoardCard(card ? { cardId: card.id, card } : { eventSessionId: eventId })}
    >
      <Icon name="board" size={14} />
      {translate('board.inBoard')} <b>{title}</b>
      {card && (
        <span data-state={card.state}>
          · <i aria-hidden /> {translate(`board.line.${card.state}`)}
        </span>
      )}
    </button>
  );
}
