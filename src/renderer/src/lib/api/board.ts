/*
 * Reads and changes the cards of the board. Methods send one request each through the shared
 * transport; answers with cards or stations go through readers, while state changes and merges
 * return nothing.
 */
import { readBoardCard, readBoardStation } from '@/lib/readers/board';
import type { BoardCard, BoardState } from '@/lib/records/board';
import { toApiError } from './api-error';
import { path } from './path';
import { listOf, member, shownListOf } from './responses';
import { LONG_TIMEOUT, type TimeoutOptions } from './timeout';
import type { Transport } from './transport';

/** The card to update, or the conversation or event for which the service should create one. */
type BoardRefreshTarget =
  | { card_id: string }
  | { channel_id: string | null; thread_root_id: string | null }
  | { event_session_id: string };

export const boardEndpoints = (api: Transport) => ({
  listBoard: async (limit?: TimeoutOptions): Promise<BoardCard[]> => {
    try {
      return shownListOf(await api.req('GET', '/bolm/board', undefined, limit), 'cards', readBoardCard);
    } catch (error) {
      // A service without a board answers with 404 or 405, which counts as an empty board.
      // Anything else, such as a 422 or a lost connection with status 0, must reach the caller, or
      // a failure would look like an empty board.
      if ([404, 405].includes(toApiError(error).status)) return [];
      throw error;
    }
  },
  boardHistory: async (card: string) =>
    listOf(await api.req('GET', path`/bolm/board/${card}/history`), 'stations', readBoardStation),
  setBoardState: async (card: string, state: BoardState, org?: string | null): Promise<void> => {
    await api.req('POST', path`/bolm/board/${card}/state`, { state }, { org });
  },
  /** Merges a card into another one. If `into` is null, separates it again. */
  mergeBoard: async (card: string, into: string | null): Promise<void> => {
    await api.req('POST', path`/bolm/board/${card}/merge`, { into });
  },
  // An answer without `card_id` becomes null, so callers have just one value to check for.
  refreshBoard: async (target: BoardRefreshTarget) =>
    member<string | undefined>(
      await api.req('POST', '/bolm/board/refresh', target, LONG_TIMEOUT),
      'card_id',
    ) ?? null,
});
