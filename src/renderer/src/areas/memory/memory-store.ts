import { Listeners } from 'bolm-ui/listeners';
import { useLayoutEffect, useSyncExternalStore } from 'react';
import { onPageEvent } from '@/lib/page-events';
import { readStored, writeStored } from '@/lib/page-storage';
import type { MemoryEntry, MemoryLink } from '@/lib/records/memories';
import { getApi, getState, subscribeStore } from '@/store/state';

type MemoryMode = 'net' | 'list';

interface MemoryState {
  /** Null until a load has ended. */
  list: MemoryEntry[] | null;
  links: MemoryLink[];
  err: unknown;
  mode: MemoryMode;
}

const MODE_KEY = 'bolm.memory.mode';
const QUIET_MS = 250;

const EMPTY = { list: null, links: [], err: null };
let state: MemoryState = { ...EMPTY, mode: readStored(MODE_KEY) === 'list' ? 'list' : 'net' };
const listeners = new Listeners('memory');

let generation = 0;
let running: Promise<void> | null = null;
/** Set when a reload is requested while a load is running, whose response may already be outdated. */
let askedAgain = false;
/** The person and the organisation whose memories are loaded. */
let owner = '';

function setMemoryState(patch: Partial<MemoryState>): void {
  state = { ...state, ...patch };
  listeners.notify();
}

export const getMemoryState = (): MemoryState => state;

function currentOwner(): string {
  const { profile, contextOrgId } = getState();
  return `${profile?.user.id}\n${contextOrgId}`;
}

async function loadOnce(wanted: number): Promise<void> {
  const api = getApi();
  if (!api) return;
  const links = api.listMemoryLinks().catch(() => null);
  try {
    const list = await api.listMemories();
    if (wanted !== generation) return;
    setMemoryState({ list, err: null });
    void links.then((answer) => {
      if (answer && wanted === generation) setMemoryState({ links: answer });
    });
  } catch (failure) {
    if (wanted === generation) setMemoryState({ err: failure ?? new Error(''), list: state.list ?? [] });
  }
}

async function loadUntilQuiet(wanted: number): Promise<void> {
  do {
    askedAgain = false;
    await loadOnce(wanted);
  } while (askedAgain && wanted === generation);
  if (wanted === generation) running = null;
}

/**
 * Resolves once the store holds what the service had at the time of this call, or something newer. Never rejects.
 * Without a listener, it does nothing.
 */
export async function reloadMemories(): Promise<void> {
  if (listening === 0) return;
  owner = currentOwner();
  if (running) askedAgain = true;
  else running = loadUntilQuiet(generation);
  return running;
}

export function resetMemoryStore(): void {
  generation += 1;
  running = null;
  setMemoryState(EMPTY);
}

export function setMemoryMode(mode: MemoryMode): void {
  writeStored(MODE_KEY, mode);
  setMemoryState({ mode });
}

/** Replaces the memories after a switch to another organisation, also for a side panel that stays open. */
function followOwner(): void {
  if (!owner || owner === currentOwner()) return;
  resetMemoryStore();
  void reloadMemories();
}

let timer: ReturnType<typeof setTimeout> | undefined;
function onChanged(): void {
  clearTimeout(timer);
  timer = setTimeout(() => void reloadMemories(), QUIET_MS);
}

let listening = 0;
let stopFollowing: (() => void) | undefined;
let stopHearing: (() => void) | undefined;

export function subscribeMemoryStore(listener: () => void): () => void {
  const end = listeners.subscribe(listener);
  listening += 1;
  if (listening === 1) {
    stopHearing = onPageEvent('bolm-memory', onChanged);
    stopFollowing = subscribeStore(followOwner);
  }
  return () => {
    end();
    listening -= 1;
    if (listening > 0) return;
    stopHearing?.();
    stopFollowing?.();
    clearTimeout(timer);
    // Without a listener, changes would be missed. The next view reloads the memories.
    resetMemoryStore();
  };
}

export function useMemoryStore(): MemoryState {
  // Layout effects run early enough to keep the memories when the panel of one entry replaces that of another.
  useLayoutEffect(() => subscribeMemoryStore(() => {}), []);
  return useSyncExternalStore(subscribeMemoryStore, getMemoryState);
}
