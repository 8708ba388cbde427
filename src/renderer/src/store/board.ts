import { closeAreaPanel, openAreaPanel, openBoardView } from './panels';
import type { BoardCard } from './records';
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
