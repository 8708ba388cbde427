import { throwUnlessDone } from '@/lib/api/api-error';
import { emitPageEvent, onPageEvent } from '@/lib/page-events';
import type { BoardCard, BoardState } from '@/lib/records/board';
import { closeAreaPanel, openAreaPanel, openBoardView } from './panels';
import { counters, getApi, getState, setState } from './state';
import type { BoardCardTarget } from './types';

export async function reloadBoardCards(): Promise<void> {
  const api = getApi();
  if (!api || getState().phase !== 'ready') return;
  const generation = counters.loadGeneration;
  const cards = await api.listBoard().catch(() => null);
  if (cards && generation === counters.loadGeneration) setState({ boardCards: cards });
}

export const boardCardBySession = (cards: BoardCard[], eventSessionId: string | null | undefined) =>
  (eventSessionId && cards.find((card) => card.place?.event_session_id === eventSessionId)) || null;

export function openBoardMatter(matterId: string | null): void {
  if (matterId !== null && !getState().boardOpen) openBoardView();
  counters.navSeq++;
  setState({ boardMatter: matterId, boardCard: null });
}

export function openBoardCard(target: BoardCardTarget | null): void {
  setState({ boardCard: target });
  if (!target) closeAreaPanel('board');
  else openAreaPanel('board', 'cardId' in target ? target.cardId : `ev:${target.eventSessionId}`);
}

/** Returns whether the card only represents an open need. The service can't store a state for such a card. */
export const isNeedCard = ({ id }: BoardCard): boolean => id.startsWith('need:');

const DONE = 'bolm-board-done';

/** Reports that a card was marked as done. A listener that offers to undo this sets `handled`. */
interface DoneNews {
  card: BoardCard;
  handled: boolean;
}

export const emitBoardChanged = (): void => emitPageEvent('bolm-board');

export const onBoardChanged = (listener: () => void): (() => void) => onPageEvent('bolm-board', listener);

/** Calls the listener when a card was marked as done. The listener must offer to undo this, as no other view does. */
export function onBoardCardDone(listener: (card: BoardCard) => void): () => void {
  const hear = (event: Event) => {
    const report = (event as CustomEvent<DoneNews>).detail;
    report.handled = true;
    listener(report.card);
  };
  window.addEventListener(DONE, hear);
  return () => window.removeEventListener(DONE, hear);
}

/** Marks the card as done. Returns whether an open board already offers to undo this. */
export async function markBoardCardDone(card: BoardCard): Promise<boolean> {
  await getApi()!.setBoardState(card.id, 'done');
  const report: DoneNews = { card, handled: false };
  // Listeners run synchronously, so `handled` is final after this call.
  window.dispatchEvent(new CustomEvent(DONE, { detail: report }));
  emitBoardChanged();
  return report.handled;
}

/** Returns the state that a reopened card gets: the stored one, unless that is `done` too. */
export function reopenTargetState({ state, stored_state: stored }: BoardCard): BoardState {
  if (stored && stored !== 'done') return stored;
  return state === 'done' ? 'working' : state;
}

/** `org` is the card's own context. The person may have switched to another one since. */
export async function reopenBoardCard(card: BoardCard, org?: string | null): Promise<void> {
  await getApi()!.setBoardState(card.id, reopenTargetState(card), org);
  emitBoardChanged();
}

/** Asks the service to update the card from its conversation. Returns the id of the resulting card. */
export async function refreshBoardCard(card: BoardCard): Promise<string | null> {
  const { channel_id, thread_root_id = null } = card.place;
  return getApi()!.refreshBoard(isNeedCard(card) ? { channel_id, thread_root_id } : { card_id: card.id });
}

/** If `into` is null, the card is separated from the one it was merged into. */
export async function mergeBoardCard(id: string, into: string | null): Promise<void> {
  const api = getApi()!;
  await api.mergeBoard(id, into).catch((failure) =>
    throwUnlessDone(failure, async () => {
      const cards = await api.listBoard();
      if (into === null) return cards.some((card) => card.id === id);
      return cards.some((card) => card.id === into && card.merged?.some((merged) => merged.id === id));
    }),
  );
  emitBoardChanged();
}
