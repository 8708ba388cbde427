import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';
import { getPlatformConfig } from '@/store/state';
import { fetchInvitationInfo, type InvitationInfo } from './signup-service';

/** The invitation that the person hasn't answered yet. There is only one at a time. */
export interface PendingInvite {
  token: string;
  info: InvitationInfo | null;
  loading: boolean;
  /** Set if the service doesn't know the invitation. */
  missing?: boolean;
  failed?: boolean;
}

/** Returns the status of an invitation; undefined until it is loaded. */
export const inviteStatus = ({ info, missing }: PendingInvite): string | undefined =>
  missing ? 'not_found' : info?.status;

/** Stored until the invitation is answered, since the person may close the window while they confirm a new account. */
const STORAGE_KEY = 'bolm.pendingInvite';

const token = readStored(STORAGE_KEY);
let invite: PendingInvite | null = token ? { token, info: null, loading: false } : null;
/** The number of the latest load. Only its response counts. */
let load = 0;
const listeners = new Listeners('invitation');

function write(next: PendingInvite | null): void {
  invite = next;
  writeStored(STORAGE_KEY, next?.token ?? null);
  listeners.notify();
}

export const getPendingInvite = () => invite;
export const usePendingInvite = () => useSyncExternalStore(listeners.subscribe, getPendingInvite);

export async function setPendingInvite(token: string): Promise<void> {
  write({ token, info: null, loading: true });
  await loadPendingInvite();
}

export async function loadPendingInvite(): Promise<void> {
  const apiBase = getPlatformConfig()?.apiBase;
  if (!invite || !apiBase) return;
  const { token } = invite;
  const mine = ++load;
  if (!invite.loading) write({ ...invite, loading: true });
  let next: PendingInvite;
  try {
    const info = await fetchInvitationInfo(apiBase, token);
    next = { token, info, loading: false, missing: info === null };
  } catch {
    next = { token, info: null, loading: false, failed: true };
  }
  if (load === mine && invite?.token === token) write(next);
}

export function clearPendingInvite(): void {
  load++;
  write(null);
}
