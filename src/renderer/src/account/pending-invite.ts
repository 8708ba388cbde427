import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';
import { getPlatformConfig } from '@/store/state';
import { fetchInvitationInfo, type InvitationInfo } from './signup-service';

/** The one invitation that waits for the person's answer. */
export interface PendingInvite {
  token: string;
  info: InvitationInfo | null;
  loading: boolean;
  /** The service knows no such invitation. */
  missing?: boolean;
  failed?: boolean;
}

/** Undefined until the service has told it. */
export const inviteStatus = ({ info, missing }: PendingInvite): string | undefined =>
  missing ? 'not_found' : info?.status;

/** Kept until it is answered: whoever waits for the code of a new account may close the window meanwhile. */
const STORAGE_KEY = 'bolm.pendingInvite';

const token = readStored(STORAGE_KEY);
let invite: PendingInvite | null = token ? { token, info: null, loading: false } : null;
/** The load whose answer counts. */
let load = 0;
const listeners = new Listeners('invitation');

function write(next: PendingInvite | null): void {
  invite = next;
  writeStored(STORAGE_KEY, next?.token ?? null);
  listeners.tell();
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
