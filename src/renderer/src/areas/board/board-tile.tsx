/*
 * Draws one card of the board as a tile and reports what the user does with it through
 * `TileActions`. The tile is memoised and takes its data from props; just the relative time comes
 * from a hook, so it can change without a new card. An empty button carries the opening and the
 * keyboard handling, while the visible content stands beside it and not inside it. That leaves
 * room for a second button that marks the card as done.
 */
import { Icon } from 'bolm-ui/icon';
import { memo } from 'react';
import type { BoardCard } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { useTimeText } from '@/runs/clock';
import { isNeedCard } from '@/store/board';
import { AgentAvatar } from '@/ui/agent-avatar';
import { AreaLogo } from '@/ui/area/area-lines';
import { formatRelative } from '@/ui/dates';
import { cardAgentIds } from './cards';
import { withoutHash } from './names';

/**
 * Limits the pictures only; `agentNames` is shown as the caller passes it.
 */
const MOST_AVATARS = 3;
const MOOD = { waiting: 'waiting', working: 'working', done: 'idle' } as const;

/** Shared by all tiles and stable across renders, so that a tile re-renders only when its own card changes. */
export interface TileActions {
  open: (card: BoardCard) => void;
  done: (card: BoardCard) => void;
  /**
   * `at` is measured from the corner of the visible window, as in `clientX` and `clientY`, not
   * from the page or the tile.
   */
  menu: (card: BoardCard, at: { x: number; y: number }) => void;
}

interface BoardTileProps {
  card: BoardCard;
  place: string;
  /**
   * Comes as finished text and not as a list, because `memo` compares props shallowly and a newly
   * built array would render the tile again.
   */
  agentNames: string;
  current: boolean;
  leaving: boolean;
  actions: TileActions;
}

/**
 * For a waiting card, takes the first need that has text: with the texts '' and 'Which colour?' it
 * returns the second. Without such a need the result is undefined, and for a finished card null;
 * the tile leaves the line out in both cases.
 */
function stepOf({ state, needs, summary }: BoardCard): string | null | undefined {
  if (state === 'waiting') return needs.find(({ text }) => text)?.text;
  return state === 'working' ? summary : null;
}

export const BoardTile = memo(function BoardTile(props: BoardTileProps) {
  const { card, place, agentNames, current, leaving, actions } = props;
  // Decides about the shortcut and the button alike, so that a card without the button can't be
  // finished by keyboard either.
  const canFinish = card.state !== 'done' && !isNeedCard(card);
  const { kind, event_module, channel_kind } = card.place;
  const step = stepOf(card);
  // Runs for a running card too, although its text is not shown then, because hooks must be called
  // in every render.
  const changed = useTimeText(() => formatRelative(card.updated_at));
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard reaches the button inside
    <div
      className="bd-tile"
      data-id={card.id}
      data-state={card.state}
      data-leaving={leaving || undefined}
      onContextMenu={(event) => {
        // Keeps the browser's own context menu from opening on top of the tile's menu.
        event.preventDefault();
        const { clientX: x, clientY: y, currentTarget } = event;
        // A position of 0, 0 counts as no pointer, and the menu then opens 16 pixels inside the
        // tile: a tile at left 200 and top 120 gives 216, 136.
        const { left, top } = currentTarget.getBoundingClientRect();
        // The menu key reports no pointer position.
        actions.menu(card, x || y ? { x, y } : { x: left + 16, y: top + 16 });
      }}
    >
      <button
        type="button"
        data-row
        // `useRowFocus` makes one row of the board reachable by Tab.
        tabIndex={-1}
        className="bd-tile-open"
        aria-label={translate('board.openCard', { title: card.title })}
        aria-current={current || undefined}
        onClick={() => actions.open(card)}
        onKeyDown={(event) => {
          // Enter without a modifier is left alone, so the browser turns it into a click and the
          // card opens.
          if (event.key !== 'Enter' || !(event.metaKey || event.ctrlKey)) return;
          // Stops the click that would open the card as well. It comes before the check of
          // `canFinish`, so the shortcut does nothing at all on a card that can't be finished.
          event.preventDefault();
          // Holding the keys down sends repeated events; just the first one may finish the card.
          if (canFinish && !event.repeat) actions.done(card);
        }}
      />
      <div className="bd-tile-top">
        {kind === 'event' && event_module && <AreaLogo name={event_module} size={14} />}
        {cardAgentIds(card)
          .slice(0, MOST_AVATARS)
          .map((id) => (
            <AgentAvatar key={id} agentId={id} size={16} state={MOOD[card.state]} still />
          ))}
        <span className="bd-cut">{agentNames}</span>
        <small data-live={card.running || undefined}>
          {card.running ? translate('board.running') : changed}
        </small>
      </div>
      <p className="bd-tile-title">{card.title}</p>
      {step && <p className="bd-tile-step">{step}</p>}
      <div className="bd-tile-foot">
        {channel_kind !== 'dm' && <Icon name="hash" size={12} />}
        <span className="bd-cut">
          {withoutHash(place)}
          {card.stale && ` · ${translate('board.stale')}`}
        </span>
        {canFinish && (
          // A plain button with a title: an IconButton would add a tooltip to each of hundreds of tiles.
          <button
            type="button"
            className="bd-tile-done"
            title={translate('arb.doneAction')}
            aria-label={translate('arb.doneAction')}
            onClick={() => actions.done(card)}
          >
            <Icon name="check" size={12} />
          </button>
        )}
      </div>
    </div>
  );
});
