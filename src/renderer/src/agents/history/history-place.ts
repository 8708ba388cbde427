import type { ActivityFilter } from '@/store/agents/activity';
import { counters } from '@/store/state';

interface HistoryPlace {
  agentId: string;
  filter: ActivityFilter | null;
  search: string;
  /** The run whose steps the person has opened. */
  runId: string;
}

let remembered: (HistoryPlace & { navSeq: number }) | null = null;

/** Remembers the person's place in the history. Call it after opening the steps, which changes `navSeq`. */
export function rememberHistoryPlace(place: HistoryPlace): void {
  remembered = { ...place, navSeq: counters.navSeq };
}

/** Returns the remembered place if the person comes straight back from a run's steps, otherwise null. */
export const historyPlace = (agentId: string): HistoryPlace | null =>
  remembered?.agentId === agentId && remembered.navSeq === counters.navSeq ? remembered : null;

/** Forgets the place. Call it in an effect, not while rendering: React may render a page twice before it mounts. */
export function forgetHistoryPlace(): void {
  remembered = null;
}
