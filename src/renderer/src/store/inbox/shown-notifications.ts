import type { PresenceData } from '@/store/place/visibility';
import { getBridge } from '../state';

/** Returns the key under which a conversation's notifications are shown and removed. */
export const notifyKey = (channelId: string, threadRootId?: string | null): string =>
  `${channelId}:${threadRootId || 'main'}`;

export const visibleNotifyKeys = (view: PresenceData | null): string[] =>
  view
    ? [
        ...(view.main ? [notifyKey(view.channel_id)] : []),
        ...(view.thread_root_id ? [notifyKey(view.channel_id, view.thread_root_id)] : []),
      ]
    : [];

/** Notification key → context of the conversation. */
const contexts = new Map<string, string>();

export const noteNotification = (key: string, context: string): void => void contexts.set(key, context);

export const shownNotifications = (): readonly string[] => [...contexts.keys()];

/** Removes the notifications of all contexts for which `isRead` returns true. */
export const clearNotificationsOf = (isRead: (context: string) => boolean): void =>
  clearNotifications([...contexts].flatMap(([key, context]) => (isRead(context) ? key : [])));

export function clearNotifications(keys: string[]): void {
  for (const key of keys) contexts.delete(key);
  if (keys.length > 0)
    getBridge()
      ?.notifyClear(keys)
      .catch(() => {});
}
