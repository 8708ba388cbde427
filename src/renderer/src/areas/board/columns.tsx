import { useLayoutEffect, useRef, useState } from 'react';
import type { BoardCard, BoardState } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { AreaEmptyLine } from '@/ui/area/area-lines';
import { BoardTile, type TileActions } from './board-tile';
import { BOARD_STATES, cardAgentIds } from './cards';
import { agentNamesText, type BoardNames } from './names';
import { NearView } from './near-view';
import { BoardStateSection } from './state-section';
import { useBoardFolds } from './use-board-folds';

/** So many done cards show before the person asks for all. */
const DONE_PREVIEW = 6;
/** Hundreds of tiles with their mascots would slow every frame: far ones are drawn when they come near. */
const GROUP = 20;
const TILE_PX = 120;

const inGroups = (cards: BoardCard[]): BoardCard[][] =>
  Array.from({ length: Math.ceil(cards.length / GROUP) }, (_, i) => cards.slice(i * GROUP, (i + 1) * GROUP));

interface BoardColumnsProps {
  cards: BoardCard[];
  /** Only these columns, when there are any. */
  only: BoardState[];
  wide: boolean;
  names: BoardNames;
  leaving: readonly string[];
  actions: TileActions;
}

export function BoardColumns({ cards, only, wide, names, leaving, actions }: BoardColumnsProps) {
  const folds = useBoardFolds(useStore((state) => state.contextOrgId ?? 'personal'));
  const panel = useStore((state) => state.areaPanel);
  const [allDone, setAllDone] = useState(false);
  const openId = panel?.startsWith('board:') ? panel.slice('board:'.length) : null;

  const columns = useRef<HTMLDivElement>(null);
  // The panel takes room: what stood in a column may lie far down the page then.
  // biome-ignore lint/correctness/useExhaustiveDependencies: both move the open card
  useLayoutEffect(() => {
    columns.current?.querySelector('.bd-tile:has([aria-current])')?.scrollIntoView({ block: 'nearest' });
  }, [openId, wide]);

  return (
    <div ref={columns} className="bd-columns">
      {BOARD_STATES.filter((state) => only.length === 0 || only.includes(state)).map((state) => {
        const held = cards.filter((card) => card.state === state);
        const foldedByDefault = held.length === 0 || (state === 'done' && !(wide && openId === null));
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
            {inGroups(held.slice(0, held.length - hidden)).map((group, i) => (
              <NearView key={i} first={i === 0} height={group.length * TILE_PX}>
                {() =>
                  group.map((card) => (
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
              </NearView>
            ))}
            {hidden > 0 && (
              <button type="button" className="ar-inline bd-all" onClick={() => setAllDone(true)}>
                {translate('arb.moreDone', { n: hidden })}
              </button>
            )}
          </BoardStateSection>
        );
      })}
    </div>
  );
}
