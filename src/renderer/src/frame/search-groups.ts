import type { IconName } from 'bolm-ui/icon-names';
import type { ReactNode } from 'react';
import { type TextKey, translate } from '@/lib/texts/translate';

/** The groups that have their own tab. */
const SEARCH_GROUPS = ['messages', 'threads', 'cards', 'files', 'memory', 'agents', 'settings'] as const;
/** All groups in the order in which they are listed. */
const ALL_GROUPS = ['jump', ...SEARCH_GROUPS, 'actions'] as const;

export type SearchGroup = (typeof ALL_GROUPS)[number];
export type SearchScope = 'all' | SearchGroup;

export const SEARCH_SCOPES: readonly SearchScope[] = ['all', ...SEARCH_GROUPS];

/** The details of the selected result, shown beside the list. */
interface SearchPreview {
  icon: IconName;
  kind: string;
  title: ReactNode;
  body?: ReactNode;
  open: string;
  second?: { label: string; run: () => void };
}

export interface SearchResult {
  id: string;
  group: SearchGroup;
  lead: ReactNode;
  title: string;
  sub?: string;
  end?: string;
  run: () => void;
  preview: () => SearchPreview;
}

export type SearchResults = Partial<Record<SearchGroup, SearchResult[]>>;

export interface SearchSection {
  group: SearchGroup;
  total: number;
  shown: SearchResult[];
  more: number;
}

const LABELS: Record<SearchScope, TextKey> = {
  all: 'ars.all',
  jump: 'pal.jump',
  messages: 'ars.g.messages',
  threads: 'ars.g.threads',
  cards: 'ars.g.cards',
  files: 'ars.g.files',
  memory: 'ars.g.memory',
  agents: 'ars.g.agents',
  settings: 'ars.g.settings',
  actions: 'pal.actions',
};
export const searchGroupLabel = (scope: SearchScope): string => translate(LABELS[scope]);

const SCOPE_ROWS = 60;
const isShort = (group: SearchGroup) => group !== 'jump' && group !== 'actions';

/** Shortens each group to its limit. The selected result stays listed even if later results rank before it. */
export function groupSearchResults(
  results: SearchResults,
  scope: SearchScope,
  query: string,
  chosenId?: string,
): SearchSection[] {
  const groups = query && scope !== 'all' ? [scope] : ALL_GROUPS;
  return groups.flatMap((group) => {
    const found = results[group] ?? [];
    if (found.length === 0) return [];
    let limit = Number.POSITIVE_INFINITY;
    if (query) limit = scope === 'all' ? (isShort(group) ? 3 : 6) : SCOPE_ROWS;
    const shown = found.slice(0, limit);
    const chosen = found.findIndex(({ id }) => id === chosenId);
    if (chosen >= limit) shown.splice(-1, 1, found[chosen]!);
    return { group, total: found.length, shown, more: scope === 'all' ? found.length - shown.length : 0 };
  });
}

export function nextSearchScope(scope: SearchScope, step: 1 | -1): SearchScope {
  const at = SEARCH_SCOPES.indexOf(scope);
  // The groups `jump` and `actions` have no tab.
  if (at < 0) return step === 1 ? 'all' : SEARCH_SCOPES.at(SEARCH_SCOPES.indexOf('agents'))!;
  return SEARCH_SCOPES.at((at + step) % SEARCH_SCOPES.length)!;
}
