/*
 * Holds the tab, place, author and search text, and turns them into the query that loads the
 * files.
 */
import { useEffect, useState } from 'react';
import type { FileQuery } from './use-file-list';

export const FILE_TABS = ['all', 'image', 'document', 'preview', 'other', 'legacy'] as const;
type FileTab = (typeof FILE_TABS)[number];

const SEARCH_DELAY_MS = 250;

function useSettled(text: string): string {
  const [settled, setSettled] = useState(text);
  // Not delayed, so that the button that clears the search disappears together with its text.
  if (!text && settled) setSettled(text);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), SEARCH_DELAY_MS);
    // Each change restarts the wait: typing at 0, 100 and 200 ms settles once, at 450 ms.
    return () => clearTimeout(timer);
  }, [text]);
  return settled;
}

export function useFileFilters() {
  const [tab, setTab] = useState<FileTab>('all');
  const [place, setPlace] = useState('all');
  const [author, setAuthor] = useState('all');
  const [search, setSearch] = useState('');
  const q = useSettled(search.trim());
  // Undefined leaves the field out of the JSON text by which the file list recognizes a new query.
  const chosen = (value: string) => (value === 'all' ? undefined : value);
  // Files of legacy chats have neither an author nor a place to filter by.
  const isLegacy = tab === 'legacy';
  // The legacy tab ignores the place and author but doesn't clear them, so they apply again on the
  // next tab.
  const query: FileQuery = {
    type: chosen(tab),
    channel_id: isLegacy ? undefined : chosen(place),
    author: isLegacy ? undefined : chosen(author),
    q: q || undefined,
  };
  return {
    tab,
    setTab,
    place,
    setPlace,
    author,
    setAuthor,
    search,
    setSearch,
    query,
    isLegacy,
    isFiltered: [tab, place, author].some((value) => value !== 'all'),
    // Clears the search along with the filters.
    reset: () => {
      setTab('all');
      setPlace('all');
      setAuthor('all');
      setSearch('');
    },
  };
}

export type FileFilters = ReturnType<typeof useFileFilters>;
