import type { BoardCard, BoardState } from '@/lib/records/board';
import { BOARD_STATES, cardAgentIds } from './cards';

/** An empty list matches every card. */
export interface BoardFilter {
  states: BoardState[];
  agents: string[];
  places: string[];
}
export type FacetName = keyof BoardFilter;

export const EMPTY_BOARD_FILTER: BoardFilter = { states: [], agents: [], places: [] };

/** Returns a card's values for each facet. */
const KEYS: { [Name in FacetName]: (card: BoardCard) => BoardFilter[Name] } = {
  states: ({ state }) => [state],
  agents: cardAgentIds,
  places: ({ place }) => (place.channel_id ? [place.channel_id] : []),
};
const FACETS = Object.keys(KEYS) as FacetName[];

export const boardFilterMatch = (card: BoardCard, filter: BoardFilter): boolean =>
  FACETS.every((name) => {
    const wanted: readonly string[] = filter[name];
    return wanted.length === 0 || KEYS[name](card).some((key) => wanted.includes(key));
  });

export const isFiltering = (filter: BoardFilter): boolean => FACETS.some((name) => filter[name].length > 0);

export const toggleFilterValue = <T>(list: readonly T[], value: T): T[] =>
  list.includes(value) ? list.filter((each) => each !== value) : [...list, value];

export interface FacetValue {
  value: string;
  n: number;
}

/** Counts the cards for each value of a facet, among those that match the other facets. */
function facet(cards: readonly BoardCard[], filter: BoardFilter, name: FacetName): FacetValue[] {
  // Chosen values stay listed even without cards, so that the person can deselect them.
  const counts = new Map<string, number>(
    (name === 'states' ? BOARD_STATES : filter[name]).map((value) => [value, 0]),
  );
  for (const card of cards) {
    if (!boardFilterMatch(card, { ...filter, [name]: [] })) continue;
    for (const key of KEYS[name](card)) counts.set(key, (counts.get(key) ?? 0) + 1);
  }
  const values = [...counts].map(([value, n]) => ({ value, n }));
  return name === 'states' ? values : values.sort((a, b) => b.n - a.n);
}

export const boardFacets = (
  cards: readonly BoardCard[],
  filter: BoardFilter,
): Record<FacetName, FacetValue[]> => ({
  states: facet(cards, filter, 'states'),
  agents: facet(cards, filter, 'agents'),
  places: facet(cards, filter, 'places'),
});
