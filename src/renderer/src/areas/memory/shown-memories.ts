/*
 * Splits one list into memories and proposals and narrows both by tab and search. The two totals
 * ignore the search, while `count` and `countOf` follow it.
 */
import type { MemoryEntry } from '@/lib/records/memories';
import { type MemoryType, normalizeMemoryType } from '@/rules/memories';
import { isProposal, memoryMatchesQuery } from './records';

export type MemoryTab = 'all' | MemoryType | 'proposals';

/** Returns the memories and proposals that match the tab and the search, with counts. */
export function shownMemories(list: readonly MemoryEntry[], tab: MemoryTab, query: string) {
  const found = list.filter((entry) => !isProposal(entry) && memoryMatchesQuery(entry, query));
  const proposals = list.filter(isProposal);
  const ofType = (type: MemoryType) => found.filter((entry) => normalizeMemoryType(entry.type) === type);
  const memories = tab === 'proposals' ? [] : tab === 'all' ? found : ofType(tab);
  const openProposals =
    tab === 'all' || tab === 'proposals' ? proposals.filter((entry) => memoryMatchesQuery(entry, query)) : [];
  // With 10 entries of which 3 are proposals, `memoryCount` stays 7 and `proposalCount` 3 whatever
  // the query is. Matching proposals are also returned on the `all` tab, but `count` adds them
  // only on their own tab.
  return {
    memories,
    proposals: openProposals,
    proposalCount: proposals.length,
    memoryCount: list.length - proposals.length,
    count: memories.length + (tab === 'proposals' ? openProposals.length : 0),
    // Depends on the search but not on the tab, so each type keeps its number when the person
    // switches tabs.
    countOf: (type: MemoryType) => ofType(type).length,
  };
}
