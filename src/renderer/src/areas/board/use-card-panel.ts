/*
 * Supplies the card panel with its card, its loading and error state, and the actions on it. The
 * whole board is loaded and the card is picked from it, by `selectedId` or, while that is null, by
 * the event's session. Board changes trigger a reload, so the picked card follows the newest list.
 * Refreshing, finishing, reopening and splitting go through `run`, which tracks them under one of
 * three names.
 */
import { showToast } from 'bolm-ui/toast';
import { useEffect, useState } from 'react';
import type { BoardCard, BoardNeed } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import {
  boardCardBySession,
  emitBoardChanged,
  markBoardCardDone,
  mergeBoardCard,
  onBoardChanged,
  openBoardCard,
  refreshBoardCard,
  reopenBoardCard,
} from '@/store/board';
import { getApi, getState } from '@/store/state';
import { toastFailure, useRequest } from '@/ui/use-request';
import { goToBoardPlace, isReachable } from './go-to-place';
import { useBoardCards } from './use-board-cards';
import { useCardWhileAnswering } from './use-card-while-answering';

const NOTICE_MS = 2500;
const MERGED_MS = 3000;
const EVENT = 'ev:';

/** Returns the card that was passed in when the panel was opened, for use until the board is loaded. */
function givenCard(id: string): BoardCard[] | null {
  // The target may also lack a card or belong to another one, so its id is compared before the
  // card is used.
  const target = getState().boardCard;
  return target && 'cardId' in target && target.cardId === id ? [target.card] : null;
}

const showNotice = (title: string, duration = NOTICE_MS) => showToast({ title, duration });

/** Loads the card for the side panel. `id` is the card's id, or `ev:` and the id of an event whose card is needed. */
export function useCardPanel(id: string) {
  const eventId = id.startsWith(EVENT) ? id.slice(EVENT.length) : null;
  const { cards, error, load } = useBoardCards(givenCard(id));
  // For `ev:abc` the event id is `abc` and nothing is selected yet; for a plain id that card is
  // selected from the start.
  const [selectedId, select] = useState(eventId ? null : id);
  // Stays true until the first search has ended, including the creation of an event's card, so the
  // panel doesn't report a missing card too early.
  const [opening, setOpening] = useState(true);
  const [failure, setFailure] = useState<unknown>(null);
  const { busy, run } = useRequest({
    refresh: 'board.refreshFailed',
    state: 'board.failed',
    merge: 'board.failed',
  });

  useEffect(() => {
    // A card is created only if the board was loaded and has none for the event. After a failed
    // load `known` is null and the search stops, since the card might already exist. The second
    // load comes before `select`, so that the new id can be found in the list.
    const findCard = async () => {
      const known = await load();
      if (!eventId || !known || boardCardBySession(known, eventId)) return;
      const made = await getApi()!.refreshBoard({ event_session_id: eventId });
      await load();
      select(made);
    };
    findCard()
      .catch(setFailure)
      .finally(() => setOpening(false));
  }, [eventId, load]);
  useEffect(() => onBoardChanged(() => void load()), [load]);

  // The card of an event may be created while the panel is open.
  const found = selectedId
    ? cards?.find((each) => each.id === selectedId)
    : (boardCardBySession(cards ?? [], eventId) ?? undefined);
  const { card, noteWriting } = useCardWhileAnswering(found);
  return {
    card,
    /** Whether the card still has this need. If not, it is shown only because the person is writing an answer to it. */
    isOpen: (need: BoardNeed) => found?.needs.includes(need) ?? false,
    noteWriting,
    cards: cards ?? [],
    loading: opening || !cards,
    error: failure ?? (cards ? null : error),
    busy,
    close: () => openBoardCard(null),
    goToPlace: ({ needs, place }: BoardCard) => {
      // The message of the first need that has one is preferred, then the place's own message,
      // then the root of its thread.
      const asked = needs.find(({ message_id }) => message_id)?.message_id;
      // The panel closes only if the channel can be reached; otherwise it stays open while the
      // navigation is still attempted.
      if (isReachable(place.channel_id)) openBoardCard(null);
      void goToBoardPlace({
        channelId: place.channel_id,
        messageId: asked ?? place.message_id ?? place.thread_root_id,
        threadRootId: place.thread_root_id,
      });
    },
    refresh: (of: BoardCard) =>
      run('refresh', async () => {
        // May return the id of a card to show instead. It is selected after the reload, when the
        // list can already contain it.
        const made = await refreshBoardCard(of);
        await load();
        if (made) select(made);
        showNotice(translate('board.refreshed'));
      }),
    done: (of: BoardCard) =>
      run('state', async () => {
        // Read before the wait, because the person may have changed the organization by the time
        // they choose undo.
        const org = getState().contextOrgId;
        const handled = await markBoardCardDone(of);
        // The panel may show another card by now.
        if (getState().areaPanel === `board:${id}`) openBoardCard(null);
        // A truthy result ends the action here, without the toast that offers undo.
        if (handled) return;
        showToast({
          title: translate('arb.doneToast', { title: of.title }),
          action: {
            label: translate('ar.undo'),
            // The click comes after `run` has finished, so a failure has to be reported here.
            onClick: () =>
              void reopenBoardCard(of, org).catch((failure) => toastFailure('board.failed', failure)),
          },
        });
      }),
    reopen: (of: BoardCard) =>
      run('state', async () => {
        await reopenBoardCard(of);
        showNotice(translate('arb.reopenToast', { title: of.title }));
      }),
    split: (mergedId: string) =>
      run('merge', async () => {
        // Null in place of a target card takes the merge back.
        await mergeBoardCard(mergedId, null);
        showNotice(translate('board.unmerged'));
      }),
    showMerged: async (kept: BoardCard, merged: BoardCard) => {
      // The notice names the card that wasn't on display: the merged one if the panel shows the
      // kept card, otherwise the kept one.
      const other = kept.id === card?.id ? merged : kept;
      await load();
      select(kept.id);
      showNotice(translate('board.merged', { title: other.title }), MERGED_MS);
    },
    answered: emitBoardChanged,
  };
}

export type CardPanelModel = ReturnType<typeof useCardPanel>;
