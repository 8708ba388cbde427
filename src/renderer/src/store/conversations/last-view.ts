import type { Channel } from '@/lib/records/messages';
import { contextKey } from '@/store/place/context';
import { awaitPlace } from '@/store/place/late-places';
import { type LastView, saveLastView } from '@/store/place/saved-views';
import { type MainViewFlags, type PlaceView, placeView } from '../main-views';
import { counters, getApi, getState } from '../state';
import type { AppState } from '../types';
import { openThread } from './threads';

interface ThreadPlace {
  rootId: string;
  channelId: string;
}

export interface StartView {
  channelId: string | null;
  view: PlaceView;
  thread: ThreadPlace | null;
  settings: string | null;
}

type ViewState = MainViewFlags &
  Pick<AppState, 'activeChannelId' | 'openThreadId' | 'threads' | 'settingsOpen'>;

export function lastViewOf(state: ViewState, at: number): LastView {
  const root = state.openThreadId;
  const threadChannelId =
    root &&
    (state.threads[root]?.items.find((message) => message.id === root)?.channel_id ?? state.activeChannelId);
  return {
    channelId: state.activeChannelId,
    view: placeView(state),
    threadRootId: threadChannelId ? root : null,
    threadChannelId,
    settings: state.settingsOpen,
    at,
  };
}

export function resolveLastView(
  saved: LastView | null,
  channels: Channel[],
  fallbackId: string | null,
): StartView {
  const known = (id: string | null): id is string => channels.some((channel) => channel.id === id);
  const start: StartView = {
    channelId: known(fallbackId) ? fallbackId : (channels[0]?.id ?? null),
    view: 'channel',
    thread: null,
    settings: null,
  };
  if (!saved) return start;
  if (!known(saved.channelId) && saved.view === 'channel') return { ...start, settings: saved.settings };
  const { threadRootId, threadChannelId } = saved;
  const threadFits =
    saved.view === 'threads' || (known(saved.channelId) && saved.channelId === threadChannelId);
  return {
    channelId: known(saved.channelId) ? saved.channelId : start.channelId,
    view: saved.view,
    thread:
      threadRootId && known(threadChannelId) && threadFits
        ? { rootId: threadRootId, channelId: threadChannelId }
        : null,
    settings: saved.settings,
  };
}

const sameLastView = (a: LastView, b: LastView) =>
  a.channelId === b.channelId &&
  a.view === b.view &&
  a.threadRootId === b.threadRootId &&
  a.threadChannelId === b.threadChannelId &&
  a.settings === b.settings;

/** Set while the thread of the last view is being reopened. The view isn't saved then, unless the person navigates. */
let pendingRestore: { seq: number } | null = null;
let lastSaved: { key: string; view: LastView } | null = null;

export const holdLastView = () => {
  pendingRestore = { seq: Number.POSITIVE_INFINITY };
};

/** Saves the current view, which the next start reopens. Runs after every write to the store. */
export function saveCurrentView(): void {
  const state = getState();
  const userId = state.profile?.user.id;
  if (state.phase !== 'ready' || state.loading || state.switchingTo !== null || !userId) return;
  if (pendingRestore && counters.navSeq <= pendingRestore.seq) return;
  const view = lastViewOf(state, Date.now());
  if (!view.channelId && view.view === 'channel' && !view.settings) return;
  const context = contextKey(state.contextOrgId);
  const key = `${userId}|${context}`;
  if (lastSaved?.key === key && sameLastView(lastSaved.view, view)) return;
  lastSaved = { key, view };
  saveLastView(userId, context, view);
}

/** Reopens the thread of the last view, unless the person navigates or writes before, or another load begins. */
export async function restoreThread({ rootId, channelId }: ThreadPlace, generation: number): Promise<void> {
  const restore = { seq: counters.navSeq };
  pendingRestore = restore;
  const isAwaited = awaitPlace();
  const stale = () => generation !== counters.loadGeneration || !isAwaited();
  const findRoot = async (query: { thread_root_id?: string; around?: string; limit: number }) =>
    (await getApi()?.listMessages(channelId, query))?.find((message) => message.id === rootId);
  try {
    let root = await findRoot({ thread_root_id: rootId, limit: 100 });
    if (!root && !stale()) root = await findRoot({ around: rootId, limit: 1 });
    if (root && !root.thread_root_id && !stale()) void openThread(root, { push: false });
  } catch {
    // The channel stays open without its thread.
  }
  if (pendingRestore === restore) pendingRestore = null;
  saveCurrentView();
}
