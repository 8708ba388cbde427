import { isStorableId, readStored, writeStored } from '@/lib/page-storage';
import type { Profile } from '@/lib/records/people';
import { getApi, getBridge, getState, setState } from '../state';
import { type LastView, readLastPerson, readLastView } from './saved-views';

/** Names a context in page storage, in the unread counters and on the wire. Null is the personal context. */
export const contextKey = (orgId: string | null | undefined): string => orgId || 'personal';

export const profileOrgId = (profile: Profile): string | null =>
  profile.current_org?.id ?? profile.current_org_id ?? null;

const storageKey = (userId: string) => `bolm.context.v1:${userId}`;

/** Undefined when nothing usable is stored; null when the person chose the personal context. */
export function readStoredContext(userId: string): string | null | undefined {
  const stored = readStored(storageKey(userId));
  if (stored === 'personal') return null;
  return isStorableId(stored) ? stored : undefined;
}

export function storeContext(userId: string, orgId: string | null): void {
  if (orgId === null || isStorableId(orgId)) writeStored(storageKey(userId), contextKey(orgId));
}

export const clearStoredContext = (userId: string) => writeStored(storageKey(userId), null);

/** `orgIds` is null when the list could not be loaded: then nobody can say that an organisation is gone. */
export function chooseContext(
  stored: string | null | undefined,
  profileOrg: string | null,
  orgIds: string[] | null,
): string | null {
  const allowed = (id: string | null) => id === null || !orgIds || orgIds.includes(id);
  if (stored !== undefined && allowed(stored)) return stored;
  return allowed(profileOrg) ? profileOrg : null;
}

/** What the page shows as its context is always the one that its requests name. */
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

/** Until the service says who the person is, they are who was here last: a sign-in or sign-out forgets them. */
export const personHere = (): string | undefined =>
  getState().profile?.user.id ?? readLastPerson() ?? undefined;

/** Where the person left off in this context. */
export function placeLeft(): LastView | null {
  const person = personHere();
  return person ? readLastView(person, contextKey(getState().contextOrgId)) : null;
}
