import { isStorableId, readStored, writeStored } from '@/lib/page-storage';
import { isPlaceView, type PlaceView } from '../main-views';
import { PERSON_KEY } from './person-key';

const CONTEXTS_KEPT = 40;

export interface LastView {
  channelId: string | null;
  view: PlaceView;
  threadRootId: string | null;
  /** Set exactly when `threadRootId` is. */
  threadChannelId: string | null;
  settings: string | null;
  at: number;
}

const idOrNull = (value: unknown) => (isStorableId(value) ? value : null);

export function normalizeLastView(value: unknown): LastView | null {
  if (typeof value !== 'object' || value === null) return null;
  const stored = value as Record<string, unknown>;
  const view = isPlaceView(stored.view) ? stored.view : 'channel';
  const channelId = idOrNull(stored.channelId);
  const rootId = idOrNull(stored.threadRootId);
  const settings = idOrNull(stored.settings);
  if (!channelId && view === 'channel' && !rootId && !settings) return null;
  const threadChannelId = rootId && (idOrNull(stored.threadChannelId) ?? channelId);
  return {
    channelId,
    view,
    threadRootId: threadChannelId ? rootId : null,
    threadChannelId,
    settings,
    at: typeof stored.at === 'number' && Number.isFinite(stored.at) ? stored.at : 0,
  };
}

const storageKey = (userId: string) => `bolm.lastView.v1:${userId}`;

function readViews(userId: string): Map<string, LastView> {
  const views = new Map<string, LastView>();
  try {
    const stored: unknown = JSON.parse(readStored(storageKey(userId)) ?? 'null');
    for (const [key, value] of Object.entries(stored ?? {})) {
      const view = normalizeLastView(value);
      if (view && isStorableId(key)) views.set(key, view);
    }
  } catch {
    // If the stored text is invalid, there are no saved views.
  }
  return views;
}

const writeViews = (userId: string, views: Map<string, LastView>) =>
  writeStored(storageKey(userId), JSON.stringify(Object.fromEntries(views)));

export const readLastView = (userId: string, key: string) => readViews(userId).get(key) ?? null;

export function saveLastView(userId: string, key: string, view: LastView): void {
  if (!isStorableId(key)) return;
  const views = [...readViews(userId).set(key, view)].sort(([, a], [, b]) => b.at - a.at);
  writeViews(userId, new Map(views.slice(0, CONTEXTS_KEPT)));
}

export function removeLastView(userId: string, key: string): void {
  const views = readViews(userId);
  if (views.delete(key)) writeViews(userId, views);
}

/** Returns the id of the person who was signed in last. The start needs it until their profile is loaded. */
export const readLastPerson = () => readStored(PERSON_KEY);
export const keepLastPerson = (userId: string | null) => writeStored(PERSON_KEY, userId);
