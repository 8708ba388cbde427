import { contextKey } from '@/store/context';
import { lastViewOf } from '@/store/last-view';
import type { PlaceView } from '@/store/main-views';
import { currentPanel, samePanel } from '@/store/panels';
import type { AppState, PanelRef } from '@/store/types';

/** A thread also keeps its channel, so that it can be found again when its messages are no longer loaded. */
export type NavPanel = PanelRef & { channelId?: string | null };

/** One visited place. */
export interface NavEntry {
  ctx: string;
  view: PlaceView;
  channelId: string | null;
  panel: NavPanel | null;
  settings: string | null;
  /** The way back inside the side panel at that moment. */
  back: PanelRef[];
}

export interface NavHistory {
  entries: NavEntry[];
  /** -1 while there are no entries. */
  index: number;
}

export interface NavReach {
  ctx: string;
  contexts: readonly string[];
  channels: readonly string[];
}

export type NavDirection = -1 | 1;

const ENTRIES_KEPT = 100;
export const EMPTY_HISTORY: NavHistory = { entries: [], index: -1 };

/** Where the person is, or null while that isn't settled. */
export function navSnapshot(state: AppState): NavEntry | null {
  if (state.phase !== 'ready' || state.loading || state.switchingTo !== null || !state.profile) return null;
  const { channelId, view, threadChannelId, settings } = lastViewOf(state, 0);
  if (channelId === null && view === 'channel' && state.channels.length > 0) return null;
  const open = currentPanel(state);
  return {
    ctx: contextKey(state.contextOrgId),
    view,
    channelId,
    panel: open?.kind === 'thread' ? { ...open, channelId: threadChannelId } : open,
    settings,
    back: state.panelBack,
  };
}

export const samePanelRef = (a: PanelRef | null, b: PanelRef | null): boolean => samePanel(a, b);

/** The way back inside the panel takes no part: it is no place of its own. */
export const sameNavEntry = (a: NavEntry | undefined | null, b: NavEntry | undefined | null): boolean =>
  !!a &&
  !!b &&
  a.ctx === b.ctx &&
  a.view === b.view &&
  a.channelId === b.channelId &&
  a.settings === b.settings &&
  samePanelRef(a.panel, b.panel);

export const navEntryKey = ({ ctx, view, channelId, panel, settings }: NavEntry): string =>
  [ctx, view, channelId ?? '', panel ? `${panel.kind}:${panel.id}` : '', settings ?? ''].join('|');

/** Merges equal neighbours; the entry at `at` stays the current one. */
function collapseNavEntries(list: NavEntry[], at: number): NavHistory {
  const entries: NavEntry[] = [];
  let index = -1;
  list.forEach((entry, i) => {
    if (!sameNavEntry(entries.at(-1), entry)) entries.push(entry);
    else if (i === at) entries[entries.length - 1] = entry;
    if (i === at) index = entries.length - 1;
  });
  return { entries, index };
}

/** With `merge` the new place takes the current one's position, and the way forward ends there. */
export function pushNavEntry({ entries, index }: NavHistory, entry: NavEntry, merge: boolean): NavHistory {
  const current = entries[index];
  if (sameNavEntry(current, entry)) return { entries: entries.with(index, entry), index };
  if (current && merge) return collapseNavEntries([...entries.slice(0, index), entry], index);
  const kept = [...entries.slice(0, index + 1), entry].slice(-ENTRIES_KEPT);
  return { entries: kept, index: kept.length - 1 };
}

/** Channels of another context are known only once one is there. */
const isNavEntryReachable = (entry: NavEntry, reach: NavReach): boolean =>
  reach.contexts.includes(entry.ctx) &&
  (entry.ctx !== reach.ctx ||
    entry.view !== 'channel' ||
    entry.channelId === null ||
    reach.channels.includes(entry.channelId));

export function findNavTarget(
  { entries, index }: NavHistory,
  direction: NavDirection,
  reach: NavReach,
): number {
  const current = entries[index];
  for (let at = index + direction; at >= 0 && at < entries.length; at += direction) {
    const entry = entries[at]!;
    if (isNavEntryReachable(entry, reach) && !sameNavEntry(entry, current)) return at;
  }
  return -1;
}

/**
 * Writes what a move came to. An entry whose place no longer exists gives way to the place reached; the move
 * counts once the person is somewhere else.
 */
export function settleNavMove(
  history: NavHistory,
  target: number,
  reached: NavEntry,
  before: NavEntry,
): { history: NavHistory; moved: boolean } {
  const wanted = history.entries[target];
  if (!wanted) return { history, moved: true };
  if (sameNavEntry(wanted, reached)) return { history: { ...history, index: target }, moved: true };
  return {
    history: collapseNavEntries(history.entries.with(target, reached), target),
    moved: !sameNavEntry(reached, before),
  };
}
