import { Listeners } from 'bolm-ui/listeners';
import { useEffect, useSyncExternalStore } from 'react';
import type { PrivacySettings } from '@/lib/api/privacy-settings';
import { getApi } from '@/store/state';
import { forgetPseudoTerms } from './term-lists';

const PRIVACY_ON_TTL_MS = 60_000;

/** Null if the settings could not be loaded. */
type Known = PrivacySettings | null;
const known = new Map<string, { at: number; settings: Promise<Known> }>();

function settingsOf(orgId: string): Promise<Known> {
  const last = known.get(orgId);
  if (last && Date.now() - last.at < PRIVACY_ON_TTL_MS) return last.settings;
  const asked = getApi()?.getPrivacySettings(orgId) ?? Promise.reject();
  const settings = asked.catch(() => null);
  known.set(orgId, { at: Date.now(), settings });
  return settings;
}

/** Returns whether an organisation's texts are changed before an AI reads them. False if the settings don't load. */
export const isPrivacyOn = async (orgId: string): Promise<boolean> =>
  (await settingsOf(orgId))?.enabled === true;

/**
 * Returns whether personal details are replaced in an MCP server's responses. They are if the settings don't list the
 * server yet. Null if the settings can't be loaded.
 */
export async function areMcpAnswersReplaced(orgId: string, serverId?: string): Promise<boolean | null> {
  const settings = await settingsOf(orgId);
  if (!settings) return null;
  const server = settings.mcp_servers.find(({ id }) => id === serverId);
  return settings.enabled && server?.enabled !== false;
}

/** Returns the settings that decide what is replaced in a text, as a string to compare. */
const reachOf = (settings: Known): string =>
  JSON.stringify([settings?.enabled, settings?.auto_detect, settings?.categories]);

const sharing = new Map<string, boolean>();
const sharingLoads = new Map<string, Promise<void>>();
const listeners = new Listeners('feedback sharing');

/** Stores whether members may share examples of wrong or missed detections. */
export function setFeedbackShare(orgId: string, allowed: boolean): void {
  if (sharing.get(orgId) === allowed) return;
  sharing.set(orgId, allowed);
  listeners.notify();
}

export function loadFeedbackShare(orgId: string, force = false): Promise<void> {
  if (sharing.has(orgId) && !force) return Promise.resolve();
  const running = sharingLoads.get(orgId);
  if (running) return running;
  const asked = getApi()?.getPrivacySettings(orgId) ?? Promise.reject();
  const settle = (allowed?: boolean) => {
    if (sharingLoads.get(orgId) !== load) return;
    sharingLoads.delete(orgId);
    if (allowed !== undefined) setFeedbackShare(orgId, allowed);
  };
  const load = asked.then(
    ({ feedback_share }) => settle(feedback_share),
    () => settle(),
  );
  sharingLoads.set(orgId, load);
  return load;
}

export function useFeedbackShare(orgId: string | null): boolean {
  useEffect(() => {
    if (orgId) void loadFeedbackShare(orgId);
  }, [orgId]);
  return useSyncExternalStore(listeners.subscribe, () => orgId !== null && sharing.get(orgId) === true);
}

/** Applies settings that the settings page has just loaded or saved, also to a text that is being written. */
export async function applySavedPrivacy(orgId: string, settings: PrivacySettings): Promise<void> {
  // A request that is still running may return an older value, so its result is ignored.
  sharingLoads.delete(orgId);
  setFeedbackShare(orgId, settings.feedback_share);
  const before = known.get(orgId);
  known.set(orgId, { at: Date.now(), settings: Promise.resolve(settings) });
  if (before && reachOf(await before.settings) !== reachOf(settings)) forgetPseudoTerms(orgId);
}

/** Clears what is known about organisations, before another person uses the page. */
export function forgetOrgFlags(): void {
  known.clear();
  sharing.clear();
  sharingLoads.clear();
}
