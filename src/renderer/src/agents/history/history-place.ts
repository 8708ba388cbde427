import type { ActivityFilter } from '@/store/activity';
import { counters } from '@/store/state';

interface HistoryPlace {
  agentId: string;
  filter: ActivityFilter | null;
  search: string;
  /** The run whose steps the person went to see. */
  runId: string;
}

let left: (HistoryPlace & { navSeq: number }) | null = null;

/** Called once the steps are open. */
export function leaveHistory(place: HistoryPlace): void {
  left = { ...place, navSeq: counters.navSeq };
}

/** Where the person was, when they come straight back from a run's steps. */
export const historyPlace = (agentId: string): HistoryPlace | null =>
  left?.agentId === agentId && left.navSeq === counters.navSeq ? left : null;

/** For an effect: a page that is drawn twice before it stands would find nothing the second time. */
export function forgetHistoryPlace(): void {
  left = null;
}
