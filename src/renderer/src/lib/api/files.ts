import { readFileItem } from '@/lib/readers/files';
import { query } from './path';
import { listOf, member, shownListOf } from './responses';
import type { TimeoutOptions } from './timeout';
import type { Transport } from './transport';

export interface FileSearch {
  type?: string;
  channel_id?: string;
  author?: string;
  q?: string;
  cursor?: string | null;
  limit?: number;
}

export const fileEndpoints = (api: Transport) => ({
  listFiles: async (search: FileSearch = {}, limited?: TimeoutOptions) => {
    const { type, channel_id, author, q, cursor, limit = 40 } = search;
    const asked = query({ type, channel_id, author, q, cursor, limit: String(limit) });
    const answer = await api.req('GET', `/bolm/files?${asked}`, undefined, limited);
    const next_cursor = member<string | null | undefined>(answer, 'next_cursor') || null;
    // An unreadable page only counts as a failure if it is the last one. The next one may be readable.
    return { items: (next_cursor ? listOf : shownListOf)(answer, 'items', readFileItem), next_cursor };
  },
});
