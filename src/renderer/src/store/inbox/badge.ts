import { coalesced } from '@/lib/coalesced';
import { getApi, getBridge, getState } from '../state';
import { getNotifyPrefs } from './notify-prefs';

const badgeCount = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0 ? Math.floor(value) : null;

let moments = 0;
let toldAt = 0;

/** Taken before the service is asked for the count. */
export const badgeMoment = (): number => ++moments;

/** The number at the dock or taskbar: conversations with unread messages. A late answer never replaces news. */
export function setBadgeCount(value: unknown, asked = badgeMoment()): void {
  const count = badgeCount(value);
  if (count === null || asked < toldAt) return;
  toldAt = asked;
  getBridge()
    ?.setBadge(getNotifyPrefs().badge ? count : 0)
    .catch(() => {});
}

export async function refreshBadge(): Promise<void> {
  const api = getApi();
  if (!getBridge() || !api || getState().phase !== 'ready') return;
  const asked = badgeMoment();
  const count = await api.unreadConversations().catch(() => null);
  if (getApi() === api) setBadgeCount(count, asked);
}

/** For what changes the number of unread conversations without the service telling the new one. */
export const scheduleBadgeRefresh = coalesced(1_000, refreshBadge);
