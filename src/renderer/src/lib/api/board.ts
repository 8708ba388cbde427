import { readBoardCard } from '@/lib/readers/board';
import type { BoardCard, BoardState, Channel } from '@/store/records';
import { listOf, member } from './answers';
import { toApiError } from './api-error';
import { path } from './path';
import type { Transport } from './transport';

interface StationMessage {
  id: string;
  author_type: string;
  author_id: string | null;
  author_name: string | null;
  content: string;
  created_at: string | null;
}

/** One place that a matter passed through. */
export interface BoardStation {
  id: string;
  channel_id: string;
  channel_kind: Channel['kind'];
  channel_name: string | null;
  thread_root_id: string | null;
  first_message_id: string;
  last_message_id: string;
  agent_ids: string[];
  last_author: { type: string; id: string | null; name: string | null };
  last_text: string;
  last_at: string | null;
  count: number;
  messages: StationMessage[];
}

/** A card, or the place of an open need that has no card of its own. */
export type BoardRefreshTarget =
  { card_id: string } | { channel_id: string; thread_root_id: string | null } | { event_session_id: string };

export const boardEndpoints = (api: Transport) => ({
  listBoard: async (): Promise<BoardCard[]> => {
    try {
      return listOf(await api.req('GET', '/bolm/board'), 'cards', readBoardCard);
    } catch (error) {
      if ([404, 405].includes(toApiError(error).status)) return [];
      throw error;
    }
  },
  boardHistory: async (card: string) =>
    listOf<BoardStation>(await api.req('GET', path`/bolm/board/${card}/history`), 'stations'),
  setBoardState: async (card: string, state: BoardState): Promise<void> => {
    await api.req('POST', path`/bolm/board/${card}/state`, { state });
  },
  /** Into null splits the card off again. */
  mergeBoard: async (card: string, into: string | null): Promise<void> => {
    await api.req('POST', path`/bolm/board/${card}/merge`, { into });
  },
  refreshBoard: async (target: BoardRefreshTarget) =>
    member<string | undefined>(await api.req('POST', '/bolm/board/refresh', target), 'card_id') ?? null,
});
