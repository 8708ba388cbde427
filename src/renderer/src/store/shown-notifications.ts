/*
 * Derives one text key per conversation or thread, and uses such keys to clear shown notifications
 * through the bridge.
 */
import { getBridge } from './state';
import type { PresenceData } from './visibility';

/** Names a conversation among the notifications that are shown. */
export const notifyKey = (channelId: string, threadRootId?: string | null): string =>
  `${channelId}:${threadRootId || 'main'}`;

/**
 * With `main` true, channel `c` and thread `m1`, this gives `c:main` and `c:m1`.
 */
export const visibleNotifyKeys = (view: PresenceData | null): string[] =>
  view
    ? [
        ...(view.main ? [notifyKey(view.channel_id)] : []),
        ...(view.thread_root_id ? [notifyKey(view.channel_id, view.thread_root_id)] : []),
      ]
    : [];

export function clearNotifications(keys: string[]): void {
  if (keys.length > 0)
    getBridge()
      ?.notifyClear(keys)
      .catch(() => {});
}
