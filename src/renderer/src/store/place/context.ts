import { isStorableId, readStored, writeStored } from '@/lib/page-storage';
import type { Profile } from '@/lib/records/people';
import { getApi, getBridge, getState, setState } from '../state';
import { type LastView, readLastPerson, readLastView } from './saved-views';

/** Returns the name of a context in the page storage, the unread counts and requests. Null is the personal context. */
export const contextKey = (orgId: string | null | undefined): string => orgId || 'personal';

export const profileOrgId = (profile: Profile): string | null =>
  profile.current_org?.id ?? profile.current_org_id ?? null;

const storageKey = (userId: string) => `bolm.context.v1:${userId}`;

/** Returns undefined if nothing valid is stored, and null if the person chose the personal context. */
export function readStoredContext(userId: string): string | null | undefined {
  const stored = readStored(storageKey(userId));
  if (stored === 'personal') return null;
  return isStorableId(stored) ? stored : undefined;
}

export function storeContext(userId: string, orgId: string | null): void {
  if (orgId === null || isStorableId(orgId)) writeStored(storageKey(userId), contextKey(orgId));
}

export const clearStoredContext = (userId: string) => writeStored(storageKey(userId), null);

/** `orgIds` is null if the organisations couldn't be loaded. None of them counts as gone then. */
export function chooseContext(
  stored: string | null | undefined,
  profileOrg: string | null,
  orgIds: string[] | null,
): string | null {
  const allowed = (id: string | null) => id === null || !orgIds || orgIds.includes(id);
  if (stored !== undefined && allowed(stored)) return stored;
  return allowed(profileOrg) ? profileOrg : null;
}

/** Sets the context in the store, the API client and the application process together, so that they never differ. */
export function applyContext(orgId: string | null): void {
  setState({ contextOrgId: orgId });
  getApi()?.setContext(orgId);
  getBridge()?.overlay?.setContext(orgId);
}

export function rememberContext(orgId: string | null): void {
  const userId = getState().profile?.user.id;
  if (userId) storeContext(userId, orgId);
  applyContext(orgId);
}

/** Returns the person's id. Until the profile is loaded, this is the stored id, which every sign-out deletes. */
export const currentPersonId = (): string | undefined =>
  getState().profile?.user.id ?? readLastPerson() ?? undefined;

/** Returns the view that the person last had open in the current context. */
export function lastOpenView(): LastView | null {
  const person = currentPersonId();
  return person ? readLastView(person, contextKey(getState().contextOrgId)) : null;
}
