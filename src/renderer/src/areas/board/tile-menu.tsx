import { MenuAt, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import type { BoardCard } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { isNeedCard, refreshBoardCard, reopenBoardCard } from '@/store/board';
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
  /** A board that stays as it is says that it failed. */
  const change = (work: (card: BoardCard) => Promise<unknown>) => () =>
    void work(card).then(reload, () => {});
  return (
    <MenuAt x={x} y={y} label={card.title} onClose={onClose}>
      <MenuItem icon="board" onSelect={() => actions.open(card)}>
        {translate('arb.menu.open')}
      </MenuItem>
      {card.stored_state === 'done' ? (
        <MenuItem icon="undo" onSelect={change(reopenBoardCard)}>
          {translate('board.reopen')}
        </MenuItem>
      ) : (
        !isNeed && (
          <MenuItem icon="check" onSelect={() => actions.done(card)}>
            {translate('arb.doneAction')}
          </MenuItem>
        )
      )}
      <MenuItem icon="refresh" sub={translate('arb.refreshSub')} onSelect={change(refreshBoardCard)}>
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
