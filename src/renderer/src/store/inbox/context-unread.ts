import { contextKey } from '@/store/place/context';
import { counters, getApi, getState, setState } from '../state';
import type { AppState, ContextUnread } from '../types';
import type { NotifyPayload } from './notify-words';
import { clearNotificationsOf } from './shown-notifications';

export function bumpContextUnread(
  contexts: AppState['contextUnread'],
  payload: Pick<NotifyPayload, 'org_id' | 'thread_root_id'>,
): AppState['contextUnread'] {
  const key = contextKey(payload.org_id);
  const { unread, notify } = contexts[key] ?? { unread: 0, notify: 0 };
  return { ...contexts, [key]: { unread: unread + (payload.thread_root_id ? 0 : 1), notify: notify + 1 } };
}

let lastAsked = 0;

export async function refreshContextUnread(): Promise<void> {
  if (getState().phase !== 'ready') return;
  const asked = ++lastAsked;
  const generation = counters.loadGeneration;
  const before = getState().contextUnread;
  const rows = await getApi()
    ?.listContextUnread()
    .catch(() => null);
  if (!rows || asked !== lastAsked || generation !== counters.loadGeneration) return;
  // Entries that changed during the request are newer than the response.
  const risen = Object.entries(getState().contextUnread).filter(([key, entry]) => entry !== before[key]);
  const answer = rows.map(({ org_id, unread, notify }) => [contextKey(org_id), { unread, notify }] as const);
  const contextUnread: AppState['contextUnread'] = Object.fromEntries([...answer, ...risen]);
  setState({ contextUnread });
  // In the current context, notifications are removed for each conversation separately.
  const here = contextKey(getState().contextOrgId);
  clearNotificationsOf((context) => context !== here && contextUnread[context]?.notify === 0);
}

/** Returns what to show beside a context's name: the number of messages for the person, or a dot for other messages. */
export function contextUnreadBadge(
  entry: ContextUnread | undefined,
  isCurrent: boolean,
): { count: number } | 'dot' | null {
  if (isCurrent || !entry) return null;
  if (entry.notify > 0) return { count: entry.notify };
  return entry.unread > 0 ? 'dot' : null;
}
