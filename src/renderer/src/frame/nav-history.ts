/*
 * Keeps the visited places in module variables and moves back and forward through them. When the
 * place in the store changes, `recordNavigation` adds an entry or merges it into the current one.
 * Keys, mouse buttons, the bridge and the on-screen buttons all end in `navigateHistory`, which
 * applies an older or newer entry. While it runs, `moving` stops the recording, so that the places
 * passed on the way don't become entries; the final place is recorded once at the end.
 */
import { Listeners } from 'bolm-ui/listeners';
import { isDialogOpen } from 'bolm-ui/open-layer';
import { useEffect, useSyncExternalStore } from 'react';
import { noteStoppedWriting } from '@/lib/writing';
import { leaveAwaitedPlace } from '@/store/conversations/channels';
import { contextKey } from '@/store/place/context';
import { getState, subscribeStore, useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { isMacPlatform } from '@/ui/platform';
import { applyNavEntry } from './nav-apply';
import {
  EMPTY_HISTORY,
  findNavTarget,
  type NavDirection,
  type NavHistory,
  type NavReach,
  navEntryKey,
  navSnapshot,
  pushNavEntry,
  sameNavEntry,
  settleNavMove,
} from './nav-entries';
import { fieldTextState, navKeyDirection } from './nav-keys';

type NavSource = 'key' | 'mouse' | 'button' | 'menu' | 'command' | 'gesture';

/** A place that opens within this time after another one, without input by the person, replaces it in the history. */
const NAV_MERGE_MS = 1500;
/** Two reports within this time are one press: both the page and the application process can report it. */
const SAME_PRESS_MS = 250;
/**
 * Ends the loop in `navigateHistory` even if entry after entry leads back to the same place.
 */
const ATTEMPTS = 100;

let history: NavHistory = EMPTY_HISTORY;
let owner: string | undefined;
let moving = false;
/**
 * Time of the last entry that was neither a merge nor a repeat; 0 if there is none for this
 * person.
 */
let newEntryAt = 0;
let inputAt = 0;
/**
 * The last request that wasn't dropped as a duplicate. Duplicates don't renew its time, so the 250
 * ms count from the first report.
 */
let lastRequest: { direction: NavDirection; source: NavSource; at: number } | undefined;
const listeners = new Listeners('navigation');

function setHistory(next: NavHistory): void {
  history = next;
  listeners.notify();
}

function recordNavigation(): void {
  if (moving) return;
  const state = getState();
  const userId = state.profile?.user.id;
  // Comes before the check for a place, so that signing out also empties the history although
  // there is no place to record then.
  if (userId !== owner) {
    setHistory(EMPTY_HISTORY);
    newEntryAt = 0;
    owner = userId;
  }
  const place = navSnapshot(state);
  if (!place) return;
  const now = Date.now();
  // Example: b is recorded at 1000 after a press at 990. If c opens at 1200, it replaces b. With
  // another press at 1100, c gets an entry of its own.
  const merge = history.index >= 0 && inputAt <= newEntryAt && now - newEntryAt < NAV_MERGE_MS;
  // Must be determined before `setHistory` changes the current entry. A merge doesn't renew
  // `newEntryAt`, so a chain of automatic openings merges only within 1500 ms of its first entry.
  const isNew = !merge && !sameNavEntry(history.entries[history.index], place);
  setHistory(pushNavEntry(history, place, merge));
  if (isNew) newEntryAt = now;
}

/**
 * The lists are compared by identity, so this relies on the store replacing an array when its
 * content changes.
 */
let reach: { from: Pick<AppState, 'contextOrgId' | 'orgs' | 'channels'>; to: NavReach } | undefined;

/** Returns which places exist. Cached, because it is needed on every change of the state but rarely changes itself. */
function reachOf({ contextOrgId, orgs, channels }: AppState): NavReach {
  const known = reach?.from;
  if (!reach || known?.contextOrgId !== contextOrgId || known.orgs !== orgs || known.channels !== channels) {
    const to = {
      ctx: contextKey(contextOrgId),
      contexts: [contextKey(null), ...orgs.map((org) => org.id)],
      channels: channels.map((channel) => channel.id),
    };
    reach = { from: { contextOrgId, orgs, channels }, to };
  }
  return reach.to;
}

/** Returns false if the entry led back to the same place, so that the next entry should be tried. */
async function tryMove(direction: NavDirection): Promise<boolean> {
  const before = navSnapshot(getState());
  if (!before) return true;
  // Adds the present place if it isn't the current entry yet, so that the search starts from where
  // the person really is.
  if (!sameNavEntry(history.entries[history.index], before)) setHistory(pushNavEntry(history, before, false));
  const target = findNavTarget(history, direction, reachOf(getState()));
  const entry = history.entries[target];
  // Without a target, `target` is -1 and `entry` is undefined. In that case, or if the entry
  // couldn't be applied, true ends the attempts and the index stays as it is.
  if (!entry || (await applyNavEntry(entry)) !== 'done') return true;
  const reached = navSnapshot(getState());
  if (!reached) return true;
  const settled = settleNavMove(history, target, reached, before);
  // Saved even if the person hasn't moved, so that the next attempt starts further on. Example:
  // going back from b in [a, x, b] leads to b again because x is gone. The history becomes [a, b]
  // with index 1, and the next attempt finds a.
  setHistory(settled.history);
  return settled.moved;
}

export async function navigateHistory(direction: NavDirection, source: NavSource): Promise<void> {
  const at = Date.now();
  // The sources must differ: two quick presses of the same key are two moves.
  const samePress =
    lastRequest?.direction === direction &&
    lastRequest.source !== source &&
    at - lastRequest.at < SAME_PRESS_MS;
  if (samePress) return;
  lastRequest = { direction, source, at };
  noteStoppedWriting();
  // A request during a running move is dropped, not queued.
  if (moving || isDialogOpen()) return;
  // If an awaited place was left, that was already the step back. A forward request continues.
  if (leaveAwaitedPlace() && direction === -1) return;
  moving = true;
  try {
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) if (await tryMove(direction)) return;
  } finally {
    // Must be reset before `recordNavigation`, which does nothing while `moving` is true. The
    // `finally` also does this if a move throws; otherwise nothing would be recorded any more.
    moving = false;
    recordNavigation();
  }
}

/**
 * While an agent is awaited, back is possible even without an earlier entry, because
 * `navigateHistory` then leaves the awaited place.
 */
const canNavigate = (direction: NavDirection) =>
  (direction === -1 && getState().awaitedAgentId !== null) ||
  findNavTarget(history, direction, reachOf(getState())) >= 0;

/**
 * The answer depends on both the history and the store, so a change in either must trigger a new
 * check.
 */
const subscribeReach = (listener: () => void) => {
  const endings = [listeners.subscribe(listener), subscribeStore(listener)];
  return () => {
    for (const end of endings) end();
  };
};

export const useCanNavigate = (direction: NavDirection): boolean =>
  useSyncExternalStore(subscribeReach, () => canNavigate(direction));

/**
 * Contains the user id, so that a change of person is noticed even if both see the same place.
 */
const placeKey = (state: AppState): string | null => {
  const place = navSnapshot(state);
  return place && `${state.profile?.user.id}|${navEntryKey(place)}`;
};

const MOUSE_BUTTONS: Record<number, NavDirection> = { 3: -1, 4: 1 };

/**
 * Listens in the capture phase, so that `inputAt` is set before the page's own handlers open a
 * place, and so that a component that stops the event can't hide it. The returned function must
 * pass the same flag, or the listeners would stay.
 */
function listenToPerson(): () => void {
  const noteInput = () => {
    inputAt = Date.now();
  };
  const onKey = (event: KeyboardEvent) => {
    noteInput();
    if (event.defaultPrevented || event.isComposing || event.repeat) return;
    const direction = navKeyDirection(event, isMacPlatform(), fieldTextState(event.target));
    if (!direction) return;
    event.preventDefault();
    void navigateHistory(direction, 'key');
  };
  const onMouseUp = (event: MouseEvent) => {
    const direction = MOUSE_BUTTONS[event.button];
    if (!direction) return;
    event.preventDefault();
    void navigateHistory(direction, 'mouse');
  };
  window.addEventListener('pointerdown', noteInput, true);
  window.addEventListener('keydown', onKey, true);
  window.addEventListener('mouseup', onMouseUp, true);
  const endBridge = window.bolmBridge?.onNavigate(
    (direction, source) => void navigateHistory(direction, source),
  );
  return () => {
    window.removeEventListener('pointerdown', noteInput, true);
    window.removeEventListener('keydown', onKey, true);
    window.removeEventListener('mouseup', onMouseUp, true);
    endBridge?.();
  };
}

/** Records the visited places and handles the keys and mouse buttons for back and forward. Used once per page. */
export function useNavHistory(): void {
  const key = useStore(placeKey);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a changed key means a new place
  useEffect(recordNavigation, [key]);
  useEffect(listenToPerson, []);
}
