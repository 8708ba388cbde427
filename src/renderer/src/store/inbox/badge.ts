import { coalesced } from '@/lib/coalesced';
import { getApi, getBridge, getState } from '../state';
import { getNotifyPrefs } from './notify-prefs';

const badgeCount = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0 ? Math.floor(value) : null;

let moments = 0;
let toldAt = 0;

/** Returns a number that increases with each call, to find out which count is newer. Call it before requesting one. */
export const badgeMoment = (): number => ++moments;

/**
 * Shows the number of unread conversations on the app's icon in the dock or taskbar. Ignores a response that was
 * requested before the current number was requested or reported.
 */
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

/** Reloads the number of unread conversations after changes for which the service doesn't send it. */
export const scheduleBadgeRefresh = coalesced(1_000, refreshBadge);
