import { getNotifyPrefs } from './notify-prefs';
import { getApi, getBridge, getState } from './state';

export const badgeCount = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0 ? Math.floor(value) : null;

/** The number at the dock or taskbar: conversations with unread messages. */
export function setBadgeCount(value: unknown): void {
  const count = badgeCount(value);
  if (count === null) return;
  getBridge()
    ?.setBadge(getNotifyPrefs().badge ? count : 0)
    .catch(() => {});
}

export async function refreshBadge(): Promise<void> {
  const api = getApi();
  if (!getBridge() || !api || getState().phase !== 'ready') return;
  const count = await api.unreadConversations().catch(() => null);
  if (getApi() === api) setBadgeCount(count);
}
