import { lastViewOf } from '@/store/conversations/last-view';
import type { PlaceView } from '@/store/main-views';
import { currentPanel, samePanel } from '@/store/panels';
import { contextKey } from '@/store/place/context';
import type { AppState, PanelRef } from '@/store/types';

/** A thread also keeps its channel, so that it can be found when its messages are no longer loaded. */
export type NavPanel = PanelRef & { channelId?: string | null };

/** One visited place. */
export interface NavEntry {
  ctx: string;
  view: PlaceView;
  channelId: string | null;
  panel: NavPanel | null;
  settings: string | null;
  /** The panels that the side panel's own back button led to at that moment. */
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

/** Returns the place that the person sees, or null while the workspace is loading. */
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

/** Compares two places without `back`, which can change while the person stays in the same place. */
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

/** Merges equal neighbouring entries. The entry at `at` becomes the current one. */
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

/** Adds a new place after the current one or, with `merge`, instead of it. A new place removes all forward entries. */
export function pushNavEntry({ entries, index }: NavHistory, entry: NavEntry, merge: boolean): NavHistory {
  const current = entries[index];
  if (sameNavEntry(current, entry)) return { entries: entries.with(index, entry), index };
  if (current && merge) return collapseNavEntries([...entries.slice(0, index), entry], index);
  const kept = [...entries.slice(0, index + 1), entry].slice(-ENTRIES_KEPT);
  return { entries: kept, index: kept.length - 1 };
}

/** Assumes that channels of other contexts exist: they are known only after switching to that context. */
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
 * Updates the history after a move. If the target no longer exists, the place reached instead replaces its entry;
 * `moved` is false if the person is still where they were.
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
