import { useLayoutEffect, useRef } from 'react';
import type { BoardCard, BoardState } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { AreaEmptyLine } from '@/ui/area/area-lines';
import { NearRows } from '@/ui/area/near-rows';
import { useRowFocus } from '@/ui/row-focus';
import { BoardTile, type TileActions } from './board-tile';
import { BOARD_STATES, cardAgentIds } from './cards';
import { agentNamesText, type BoardNames } from './names';
import { BoardStateSection } from './state-section';
import { useBoardFolds } from './use-board-folds';

/** How many done cards are shown until the person expands the list. */
const DONE_PREVIEW = 6;
const TILE_PX = 120;

interface BoardColumnsProps {
  cards: BoardCard[];
  /** The columns to show; empty for all. */
  only: BoardState[];
  wide: boolean;
  names: BoardNames;
  allDone: boolean;
  onAllDone: () => void;
  leaving: readonly string[];
  actions: TileActions;
}

export function BoardColumns(props: BoardColumnsProps) {
  const { cards, only, wide, names, allDone, onAllDone, leaving, actions } = props;
  const folds = useBoardFolds(useStore((state) => state.contextOrgId ?? 'personal'));
  const panel = useStore((state) => state.areaPanel);
  const openId = panel?.startsWith('board:') ? panel.slice('board:'.length) : null;

  // The column of done cards stays unfolded while it contains the card that was opened last. Otherwise, that card would
  // disappear when its panel opens or closes.
  const lastOpenId = useRef(openId);
  lastOpenId.current = openId ?? lastOpenId.current;

  const columns = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(columns);
  // When the panel takes up space, columns can become sections of one page. That may move the open card out of view.
  // biome-ignore lint/correctness/useExhaustiveDependencies: both can move the open card
  useLayoutEffect(() => {
    columns.current?.querySelector('.bd-tile:has([aria-current])')?.scrollIntoView({ block: 'nearest' });
  }, [openId, wide]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: moves the focus between the cards in it
    <div ref={columns} className="bd-columns" onKeyDown={moveFocus}>
      {BOARD_STATES.filter((state) => only.length === 0 || only.includes(state)).map((state) => {
        const held = cards.filter((card) => card.state === state);
        const isRoomy = wide && openId === null;
        const isAside = state === 'done' && !isRoomy && !held.some(({ id }) => id === lastOpenId.current);
        const foldedByDefault = held.length === 0 || isAside;
        const hidden = state === 'done' && !allDone ? Math.max(0, held.length - DONE_PREVIEW) : 0;
        return (
          <BoardStateSection
            key={state}
            state={state}
            name={translate(`board.col.${state}`)}
            count={held.length}
            folded={folds.isFolded(state, foldedByDefault)}
            onToggle={() => folds.toggle(state, foldedByDefault)}
          >
            {held.length === 0 && <AreaEmptyLine>{translate(`board.colEmpty.${state}`)}.</AreaEmptyLine>}
            <NearRows items={held.slice(0, held.length - hidden)} height={TILE_PX} first>
              {(near) =>
                near.map((card) => (
                  <BoardTile
                    key={card.id}
                    card={card}
                    place={names.place(card)}
                    agentNames={agentNamesText(names.agents(cardAgentIds(card)))}
                    current={card.id === openId}
                    leaving={card.state !== 'done' && leaving.includes(card.id)}
                    actions={actions}
                  />
                ))
              }
            </NearRows>
            {hidden > 0 && (
              <button type="button" className="ar-inline bd-all" onClick={onAllDone}>
                {translate('arb.moreDone', { n: hidden })}
              </button>
            )}
          </BoardStateSection>
        );
      })}
    </div>
  );
}
