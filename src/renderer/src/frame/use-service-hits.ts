import { useEffect, useState } from 'react';
import type { BoardCard } from '@/lib/records/board';
import type { FileItem } from '@/lib/records/files';
import type { MemoryEntry } from '@/lib/records/memories';
import { getApi, getState } from '@/store/state';

const TYPING_MS = 180;
const MAX_FILES = 30;

interface FilesSearch {
  q: string;
  items: FileItem[];
  /** The service has more matches than were loaded. */
  more: boolean;
  loading: boolean;
  error: boolean;
}

const NO_FILES: FilesSearch = { q: '', items: [], more: false, loading: false, error: false };

export interface ServiceHits {
  /** Null until they have loaded. */
  cards: readonly BoardCard[] | null;
  memories: readonly MemoryEntry[] | null;
  memoriesFailed: boolean;
  files: FilesSearch;
  retry: () => void;
}

/** Loads what the search needs from the service: cards and memories once, files for every query. */
export function useServiceHits(query: string): ServiceHits {
  const [cards, setCards] = useState<readonly BoardCard[] | null>(() => {
    const known = getState().boardCards;
    return known.length > 0 ? known : null;
  });
  const [memories, setMemories] = useState<readonly MemoryEntry[] | null>(null);
  const [memoriesFailed, setMemoriesFailed] = useState(false);
  const [files, setFiles] = useState(NO_FILES);
  const [tries, setTries] = useState(0);

  // Aborts the requests when the search closes. On a slow connection, they would delay the place that the person opens.
  // biome-ignore lint/correctness/useExhaustiveDependencies: every retry loads again
  useEffect(() => {
    const closed = new AbortController();
    const { signal } = closed;
    const whileOpen =
      <T>(take: (answer: T) => void) =>
      (answer: T) => {
        if (!signal.aborted) take(answer);
      };
    const api = getApi();
    api?.listBoard({ signal }).then(
      whileOpen(setCards),
      whileOpen(() => setCards((now) => now ?? [])),
    );
    setMemoriesFailed(false);
    api?.listMemories({ signal }).then(
      whileOpen(setMemories),
      whileOpen(() => {
        setMemories((now) => now ?? []);
        setMemoriesFailed(true);
      }),
    );
    return () => closed.abort();
  }, [tries]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every retry loads again
  useEffect(() => {
    if (!query) {
      setFiles(NO_FILES);
      return;
    }
    const search = new AbortController();
    const { signal } = search;
    setFiles((now) => ({ ...now, q: query, loading: true, error: false }));
    const take = (found: Partial<FilesSearch>) => {
      if (!signal.aborted) setFiles({ ...NO_FILES, q: query, ...found });
    };
    const timer = setTimeout(() => {
      getApi()
        ?.listFiles({ q: query, limit: MAX_FILES }, { signal })
        .then(
          ({ items, next_cursor }) => take({ items, more: next_cursor !== null }),
          () => take({ error: true }),
        );
    }, TYPING_MS);
    return () => {
      search.abort();
      clearTimeout(timer);
    };
  }, [query, tries]);

  return { cards, memories, memoriesFailed, files, retry: () => setTries((now) => now + 1) };
}

export const isPending = ({ cards, memories, files }: ServiceHits): boolean =>
  files.loading || cards === null || memories === null;

const SERVICE_SCOPES = ['all', 'cards', 'files', 'memory'];

/** Returns why nothing is listed: a request failed or is pending, or nothing matches. */
export function whyNothing(hits: ServiceHits, scope: string): 'error' | 'loading' | 'nohit' {
  const { memoriesFailed, files } = hits;
  if (files.error && (scope === 'files' || (scope === 'all' && memoriesFailed))) return 'error';
  return isPending(hits) && SERVICE_SCOPES.includes(scope) ? 'loading' : 'nohit';
}
