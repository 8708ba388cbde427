/*
 * Shows the menu of one card at the given point. A card stored as done can be reopened; any other
 * can be marked done unless it is a need, and a need can't be merged either. Opening, finishing
 * and merging go to the parent's callbacks, while reopening and refreshing call the store from
 * here and then reload the board.
 */
import { MenuAt, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import type { BoardCard } from '@/lib/records/board';
import { type TextKey, translate } from '@/lib/texts/translate';
import { isNeedCard, refreshBoardCard, reopenBoardCard } from '@/store/board';
import { toastFailure } from '@/ui/use-request';
import type { TileActions } from './board-tile';
import type { OpenTileMenu } from './use-tile-actions';

interface TileMenuProps {
  menu: OpenTileMenu;
  actions: TileActions;
  reload: () => Promise<unknown>;
  onMerge: (card: BoardCard) => void;
  onClose: () => void;
}

export function TileMenu({ menu: { card, x, y }, actions, reload, onMerge, onClose }: TileMenuProps) {
  const isNeed = isNeedCard(card);
  // Builds the handler for a menu item: it runs `work` on the card, then reloads, or shows the
  // `failed` text if `work` rejects. Both callbacks belong to the same `then`, so a failing
  // `reload` isn't reported as a failure of the change.
  const change = (work: (card: BoardCard) => Promise<unknown>, failed: TextKey) => () =>
    void work(card).then(reload, (failure) => toastFailure(failed, failure));
  return (
    <MenuAt x={x} y={y} label={card.title} onClose={onClose}>
      <MenuItem icon="board" onSelect={() => actions.open(card)}>
        {translate('arb.menu.open')}
      </MenuItem>
      {card.stored_state === 'done' ? (
        <MenuItem icon="undo" onSelect={change(reopenBoardCard, 'board.failed')}>
          {translate('board.reopen')}
        </MenuItem>
      ) : (
        !isNeed && (
          <MenuItem icon="check" onSelect={() => actions.done(card)}>
            {translate('arb.doneAction')}
          </MenuItem>
        )
      )}
      <MenuItem
        icon="refresh"
        sub={translate('arb.refreshSub')}
        onSelect={change(refreshBoardCard, 'board.refreshFailed')}
      >
        {translate('board.refresh')}
      </MenuItem>
      {!isNeed && (
        <>
          <MenuSeparator />
          <MenuItem icon="merge" onSelect={() => onMerge(card)}>
            {translate('board.merge.open')}
          </MenuItem>
        </>
      )}
    </MenuAt>
  );
}
