import { Listeners } from 'bolm-ui/listeners';
import { useEffect, useSyncExternalStore } from 'react';
import type { PrivacySettings } from '@/lib/api/privacy-settings';
import { getApi } from '@/store/state';
import { forgetPseudoTerms } from './term-lists';

export const PRIVACY_ON_TTL_MS = 60_000;

const privacyOn = new Map<string, { at: number; on: Promise<boolean> }>();

/** Whether texts of an organisation are changed before an AI reads them. Not knowing counts as no. */
export function isPrivacyOn(orgId: string): Promise<boolean> {
  const known = privacyOn.get(orgId);
  if (known && Date.now() - known.at < PRIVACY_ON_TTL_MS) return known.on;
  const asked = getApi()?.getPrivacySettings(orgId) ?? Promise.reject();
  const on = asked.then(
    ({ enabled }) => enabled,
    () => false,
  );
  privacyOn.set(orgId, { at: Date.now(), on });
  return on;
}

const sharing = new Map<string, boolean>();
const sharingLoads = new Map<string, Promise<void>>();
const listeners = new Listeners('feedback sharing');

/** Whether members may share examples of wrong or missed detections. */
export function setFeedbackShare(orgId: string, allowed: boolean): void {
  if (sharing.get(orgId) === allowed) return;
  sharing.set(orgId, allowed);
  listeners.tell();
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

/** What the settings page has just read or saved holds at once, also in a text that is being written. */
export async function noteSavedPrivacy(orgId: string, settings: PrivacySettings): Promise<void> {
  // A load that is still on its way began before this was known.
  sharingLoads.delete(orgId);
  setFeedbackShare(orgId, settings.feedback_share);
  const before = privacyOn.get(orgId);
  privacyOn.set(orgId, { at: Date.now(), on: Promise.resolve(settings.enabled) });
  if (before && (await before.on) !== settings.enabled) forgetPseudoTerms(orgId);
}

/** For another person at the same page. */
export function forgetOrgFlags(): void {
  privacyOn.clear();
  sharing.clear();
  sharingLoads.clear();
}
