import { useEffect, useRef, useState } from 'react';
import type { FileSearch } from '@/lib/api/files';
import type { FileItem } from '@/lib/records/files';
import { fetchFiles } from '@/store/conversations/files';
import { mergeFiles } from './file-sections';
import { cacheFiles } from './shown-files';

const FILES_PAGE_SIZE = 40;

export type FileQuery = Pick<FileSearch, 'type' | 'channel_id' | 'author' | 'q'>;

interface FileList {
  items: FileItem[];
  cursor: string | null;
  loading: boolean;
  error: unknown;
}

/** Loads the files that match a query, page by page. Only the newest request counts. */
export function useFileList(query: FileQuery) {
  const [list, setList] = useState<FileList>({ items: [], cursor: null, loading: true, error: null });
  const requests = useRef(0);
  const asked = JSON.stringify(query);

  const load = async (cursor: string | null) => {
    const request = ++requests.current;
    setList((now) => ({ ...now, loading: true, error: null }));
    try {
      const page = await fetchFiles({ ...query, cursor, limit: FILES_PAGE_SIZE });
      if (request !== requests.current) return;
      cacheFiles(page.items);
      setList((now) => ({
        items: cursor ? mergeFiles(now.items, page.items) : page.items,
        cursor: page.next_cursor,
        loading: false,
        error: null,
      }));
    } catch (error) {
      if (request !== requests.current) return;
      // If a further page failed, keep the loaded files. After a new query, they no longer match.
      setList((now) => ({ ...(cursor ? now : { items: [], cursor: null }), loading: false, error }));
    }
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: reloads for another query
  useEffect(() => {
    void load(null);
    return () => void requests.current++;
  }, [asked]);

  return {
    ...list,
    loadFirst: () => load(null),
    loadMore: () => {
      if (list.cursor && !list.loading) void load(list.cursor);
    },
  };
}
