/*
 * Offers the requests for stored memories: listing, reading, writing, accepting and deleting them,
 * and listing the links between them. Texts are trimmed on their way out, and answers pass through
 * readers on their way in. Calls that write return nothing, so a caller that needs the stored
 * state has to read it again.
 */
import { readMemory, readMemoryLink, readMemoryWithHistory } from '@/lib/readers/memories';
import type { MemoryEntry, MemoryLink } from '@/lib/records/memories';
import { throwUnlessGone, toApiError } from './api-error';
import { path } from './path';
import { listOf, member, shownListOf } from './responses';
import type { TimeoutOptions } from './timeout';
import type { Transport } from './transport';

export type MemoryBody = Pick<MemoryEntry, 'name' | 'type' | 'description' | 'content' | 'confidence'>;

/**
 * Returns a copy, so the record of the caller, for example a form being edited, stays as typed.
 * Type and confidence pass through unchanged.
 */
const trimmed = (record: MemoryBody): MemoryBody => ({
  ...record,
  name: record.name.trim(),
  description: record.description.trim(),
  content: record.content.trim(),
});

export const memoryEndpoints = (api: Transport) => ({
  listMemories: async (limit?: TimeoutOptions) =>
    shownListOf(await api.req('GET', '/bolm/memories', undefined, limit), 'memories', readMemory),
  // Being async turns the error that path throws for an invalid id into a rejected promise, so
  // callers handle both kinds of failure in one place.
  getMemory: async (memory: string) => api.read(readMemoryWithHistory, 'GET', path`/bolm/memories/${memory}`),
  createMemory: async (record: MemoryBody): Promise<void> => {
    await api.req('POST', '/bolm/memories', trimmed(record));
  },
  updateMemory: async (memory: string, record: MemoryBody): Promise<void> => {
    await api.req('PUT', path`/bolm/memories/${memory}`, trimmed(record));
  },
  deleteMemory: async (memory: string): Promise<void> => {
    await api.req('DELETE', path`/bolm/memories/${memory}`).catch(throwUnlessGone);
  },
  acceptMemory: async (memory: string): Promise<void> => {
    await api.req('POST', path`/bolm/memories/${memory}/accept`);
  },
  /** Deletes all memories of the current context and returns their number. */
  resetMemories: async () =>
    member<number | undefined>(await api.req('POST', '/bolm/memories/reset', { confirm: true }), 'deleted') ??
    0,
  listMemoryLinks: async (): Promise<MemoryLink[]> => {
    try {
      // The await has to stay inside the try, or a rejected request would pass by the catch below.
      return listOf(await api.req('GET', '/bolm/memories/graph'), 'links', readMemoryLink);
    } catch (error) {
      // Older services expect the id of a memory in place of "graph", and refuse it as invalid.
      if ([404, 405, 422].includes(toApiError(error).status)) return [];
      // Other failures, such as status 500, must reach the caller, or they would look like
      // memories without links.
      throw error;
    }
  },
});
