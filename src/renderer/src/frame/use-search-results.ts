/*
 * Combines store records, people's names and service hits into the search results for a query, and
 * recomputes them only when one of these inputs changes.
 */
import { useMemo, useState } from 'react';
import { useStore } from '@/store/state';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import type { SearchResults } from './search-groups';
import { searchNames } from './search-names';
import { buildSearchResults, type PaletteActions } from './search-results';
import type { ServiceHits } from './use-service-hits';

export function useSearchResults(
  query: string,
  actions: PaletteActions,
  { cards, files, memories }: ServiceHits,
): SearchResults {
  const channels = useStore((state) => state.channels);
  const agents = useStore((state) => state.agents);
  const lists = useStore((state) => state.lists);
  const threads = useStore((state) => state.threads);
  const threadList = useStore((state) => state.threadList);
  const moduleNames = useStore((state) => state.moduleNames);
  const myId = useStore((state) => state.profile?.user.id);
  const { byId: agentsById } = useAgentsIndex();
  const { byId: humansById } = useHumansIndex();
  // Memoized apart from the results, so that typing a query doesn't rebuild the names.
  const names = useMemo(() => searchNames(myId, agentsById, humansById), [myId, agentsById, humansById]);
  // Keeps the actions of the first render. A caller may pass a new object each time without
  // causing a rebuild, but later actions are ignored.
  const [given] = useState(actions);
  // Lists the three hits singly because useServiceHits returns a new object on every render.
  return useMemo(
    () =>
      buildSearchResults(query, { channels, agents, lists, threads, threadList, moduleNames }, names, given, {
        cards,
        files,
        memories,
      }),
    [query, channels, agents, lists, threads, threadList, moduleNames, names, given, cards, files, memories],
  );
}
