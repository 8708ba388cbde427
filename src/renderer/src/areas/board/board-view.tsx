/*
 * Shows the whole board and owns its search, filter, merge dialog and undo toast. The cards pass
 * through three stages: `loaded` as fetched, `found` after the search and `shown` after the
 * filter; the columns get the last one, the filter chips need the earlier ones as well. The same
 * `load` serves the first request, change events, retries, tile actions, undo and merging, so each
 * of them ends in the same refreshed list.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import type { BoardCard } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { findGuideAgent } from '@/store/agents/agents';
import { mergeBoardCard, onBoardCardDone, reopenBoardCard } from '@/store/board';
import { openDmWithAgent } from '@/store/conversations/channels';
import { useStore } from '@/store/state';
import { AreaHeader } from '@/ui/area/area-header';
import { AreaEmptyState, AreaErrorBar, ErrorFull } from '@/ui/area/area-states';
import { AreaView } from '@/ui/area/area-view';
import { HoldRows } from '@/ui/area/hold-rows';
import { useUndoToast } from '@/ui/area/use-undo-toast';
import { toastFailure } from '@/ui/use-request';
import { BoardSkeleton, FiltersSkeleton } from './board-skeleton';
import { BOARD_STATES, shortenAtWord } from './cards';
import { BoardColumns } from './columns';
import { boardFilterMatch, EMPTY_BOARD_FILTER, isFiltering } from './filter';
import { FilterChips } from './filter-chips';
import { BoardMergeDialog } from './merge-dialog';
import { type BoardNames, useBoardNames } from './names';
import { TileMenu } from './tile-menu';
import { useBoardCards, useBoardChanges, useRetries } from './use-board-cards';
import { useTileActions } from './use-tile-actions';

const RELOAD_MS = 250;
const TOAST_TITLE = 48;

/**
 * Expects a query that is already trimmed and in lower case. It is looked for as one piece, so
 * 'blue chair' does not find 'chair, blue'. The name of the place counts as text of the card, and
 * missing texts are skipped.
 */
const holds = (card: BoardCard, query: string, names: BoardNames): boolean =>
  [card.title, card.summary, card.detail, names.place(card), ...card.needs.map(({ text }) => text)].some(
    (text) => text?.toLowerCase().includes(query),
  );

export function BoardView() {
  // `loaded` is unset until a load succeeds. A later failure keeps the cards and sets `error`
  // beside them, so both can be present at once.
  const { cards: loaded, error, load, forgetError } = useBoardCards();
  const names = useBoardNames();
  const guide = useStore((state) => findGuideAgent(state.agents)?.id);
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState(EMPTY_BOARD_FILTER);
  // Nothing here sets this back to false, so once all finished cards are asked for, the choice
  // lasts until the view unmounts.
  const [allDone, setAllDone] = useState(false);
  // Holds the card and not its id, so the dialog keeps its card even if a reload changes the list.
  const [merging, setMerging] = useState<BoardCard | null>(null);
  const [toast, showToast] = useUndoToast();
  const body = useRef<HTMLDivElement>(null);
  const { actions, leaving, menu, closeMenu } = useTileActions(load);

  // `void` matters here: React takes an effect's return value for a cleanup function, and a
  // promise is not one.
  useEffect(() => void load(), [load]);
  useBoardChanges(load, RELOAD_MS, true);
  // Repeats by itself only while nothing has loaded yet. Once there are cards, the error is hidden
  // from the hook and the error bar offers the reload instead.
  useRetries(loaded ? null : error, load);
  /** Waits for an undo and then reloads the board, even if the undo failed. */
  const takeBack = (undo: Promise<unknown>) =>
    void undo.catch((failure) => toastFailure('ac.undoFailed', failure)).then(load);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the functions it calls do the same in every render
  useEffect(
    () =>
      onBoardCardDone((card) =>
        showToast(translate('arb.doneToast', { title: shortenAtWord(card.title, TOAST_TITLE) }), () =>
          takeBack(reopenBoardCard(card)),
        ),
      ),
    [],
  );

  // An empty list here can also mean that nothing has loaded, so code that needs the difference
  // checks `loaded`.
  const cards = loaded ?? [];
  // A search made of spaces alone becomes empty and counts as no search.
  const query = search.trim().toLowerCase();
  // `names` is a dependency because the place names are part of the searched text, so new names
  // can change the hits.
  const found = useMemo(
    () => (query ? (loaded ?? []).filter((card) => holds(card, query, names)) : (loaded ?? [])),
    [loaded, query, names],
  );
  const shown = found.filter((card) => boardFilterMatch(card, filter));
  const resetFilter = () => setFilter(EMPTY_BOARD_FILTER);

  // The order of the checks decides what the user reads: loading or failed, then an empty board,
  // then no hits, then the columns. If the hits were checked before the cards, an empty board
  // would be reported as an unsuccessful search.
  const content = (wide: boolean) => {
    if (!loaded) {
      if (!error) return <BoardSkeleton wide={wide} />;
      return (
        <ErrorFull
          text={translate('board.loadFailed')}
          detail={translate('arb.loadFailedDetail')}
          cause={error}
          onRetry={() => {
            // Clearing the error first brings back the skeleton during the new attempt; otherwise
            // the old error would stay on screen.
            forgetError();
            void load();
          }}
        />
      );
    }
    if (cards.length === 0) {
      return (
        <AreaEmptyState
          title={translate('empty.board.title')}
          text={translate('empty.board.text')}
          primary={
            guide
              ? {
                  label: translate('arb.askAgent'),
                  onClick: () => void openDmWithAgent(guide),
                }
              : undefined
          }
        />
      );
    }
    // With a search and a filter both active, the button clears the search and leaves the filter.
    // If there are still no hits, the next button resets the filter.
    if (shown.length === 0) {
      return (
        <AreaEmptyState
          mood="waiting"
          title={translate('empty.nohit')}
          text={query ? translate('arb.nohit', { q: search.trim() }) : translate('arb.filter.empty')}
          primary={
            query
              ? { label: translate('board.searchClear'), onClick: () => setSearch('') }
              : { label: translate('ar.reset'), onClick: resetFilter }
          }
        />
      );
    }
    // After a failed reload the earlier cards stay usable below the error bar.
    return (
      <>
        {Boolean(error) && (
          <AreaErrorBar onAction={() => void load()}>{translate('board.loadFailed')}</AreaErrorBar>
        )}
        <BoardColumns
          cards={shown}
          only={filter.states}
          wide={wide}
          names={names}
          allDone={allDone}
          onAllDone={() => setAllDone(true)}
          leaving={leaving}
          actions={actions}
        />
      </>
    );
  };

  // With 12 cards of which 3 match, the header shows 3. No hits show 0, whereas an empty board
  // passes no count.
  const count = query || isFiltering(filter) ? shown.length : cards.length;
  return (
    <AreaView label={translate('board.title')} className="bd-view">
      {(wide) => (
        <>
          <AreaHeader
            title={translate('board.title')}
            titleTip={translate('board.lead')}
            count={cards.length > 0 ? count : undefined}
            search={
              cards.length > 0 || search
                ? { value: search, onChange: setSearch, placeholder: translate('board.search') }
                : undefined
            }
            below={
              cards.length > 0 ? (
                <FilterChips
                  filter={filter}
                  onChange={setFilter}
                  found={found}
                  shown={shown.length}
                  cards={cards}
                  names={names}
                />
              ) : (
                !loaded && !error && <FiltersSkeleton />
              )
            }
          />
          <div ref={body} className="ar-body bd-body bw-scroll">
            {content(wide)}
          </div>
          <HoldRows
            list={body}
            firstIds={BOARD_STATES.map((state) => shown.find((card) => card.state === state)?.id)}
          />
          {menu && (
            <TileMenu menu={menu} actions={actions} reload={load} onMerge={setMerging} onClose={closeMenu} />
          )}
          {merging && (
            <BoardMergeDialog
              card={merging}
              cards={cards}
              onBack={() => setMerging(null)}
              onClose={() => setMerging(null)}
              onMerged={(kept, merged) => {
                // Either card can be the one that is kept, so this picks the one the user did not
                // start from: starting from A, the toast names B whether A or B was kept.
                const other = kept.id === merging.id ? merged : kept;
                setMerging(null);
                void load();
                // The undo passes null as the target for the merged card, whichever of the two was
                // opened first, and `takeBack` then reloads the board.
                showToast(translate('board.merged', { title: shortenAtWord(other.title, TOAST_TITLE) }), () =>
                  takeBack(mergeBoardCard(merged.id, null)),
                );
              }}
            />
          )}
          {toast}
        </>
      )}
    </AreaView>
  );
}
