import { orHappened } from '@/lib/api/api-error';
import { onNews, tellNews } from '@/lib/live-news';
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

/** Stands for an open need without a card of its own: the service can't keep a state for it. */
export const isNeedCard = ({ id }: BoardCard): boolean => id.startsWith('need:');

const DONE = 'bolm-board-done';

/** `handled` is set by who offers to take it back. */
interface DoneNews {
  card: BoardCard;
  handled: boolean;
}

export const tellBoardChanged = (): void => tellNews('bolm-board');

export const onBoardChanged = (listener: () => void): (() => void) => onNews('bolm-board', listener);

/** The listener offers the way back, so that whoever marked the card needn't. */
export function onBoardCardDone(listener: (card: BoardCard) => void): () => void {
  const hear = (event: Event) => {
    const news = (event as CustomEvent<DoneNews>).detail;
    news.handled = true;
    listener(news.card);
  };
  window.addEventListener(DONE, hear);
  return () => window.removeEventListener(DONE, hear);
}

/** True when an open board already offers to take it back. */
export async function markBoardCardDone(card: BoardCard): Promise<boolean> {
  await getApi()!.setBoardState(card.id, 'done');
  const news: DoneNews = { card, handled: false };
  // Delivered before this call returns: the answer depends on who listens.
  window.dispatchEvent(new CustomEvent(DONE, { detail: news }));
  tellBoardChanged();
  return news.handled;
}

/** Where a card returns to: what the service recorded before, unless that was done as well. */
export function reopenTargetState({ state, stored_state: stored }: BoardCard): BoardState {
  if (stored && stored !== 'done') return stored;
  return state === 'done' ? 'working' : state;
}

/** `org` is the card's own context, for whoever may have gone to another one meanwhile. */
export async function reopenBoardCard(card: BoardCard, org?: string | null): Promise<void> {
  await getApi()!.setBoardState(card.id, reopenTargetState(card), org);
  tellBoardChanged();
}

/** Has the service read the conversation and write the status anew; gives the id of the card it worked out. */
export async function refreshBoardCard(card: BoardCard): Promise<string | null> {
  const { channel_id, thread_root_id = null } = card.place;
  return getApi()!.refreshBoard(isNeedCard(card) ? { channel_id, thread_root_id } : { card_id: card.id });
}

/** Into null splits the card off again. */
export async function mergeBoardCard(id: string, into: string | null): Promise<void> {
  const api = getApi()!;
  await api.mergeBoard(id, into).catch((failure) =>
    orHappened(failure, async () => {
      const cards = await api.listBoard();
      if (into === null) return cards.some((card) => card.id === id);
      return cards.some((card) => card.id === into && card.merged?.some((merged) => merged.id === id));
    }),
  );
  tellBoardChanged();
}
