import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import { toApiError } from '@/lib/api/api-error';
import { getApi, getBridge, getState } from '../state';
import { awaitNextSession } from './deferred';

let holds = 0;
let refused = false;
/** Belongs to the session before, which the service refuses rightly while the page is still leaving it. */
let replaced: ApiClient | null | undefined = null;
const listeners = new Listeners('held session');

/** The service no longer knows the session: back to the sign-in. */
export function endRefusedSession(): void {
  if (getApi() === replaced) return;
  if (holds > 0) refused = true;
  else void getBridge()?.logout();
}

let asking: ApiClient | undefined;

/**
 * One refusal may concern only what was asked for. Refused to say who is signed in, the service has ended the session,
 * even while the live line stays open.
 */
export async function checkRefusedSession(): Promise<void> {
  const api = getApi();
  if (!api || asking === api) return;
  asking = api;
  const failure = await api.getProfile().then(() => null, toApiError);
  asking = undefined;
  // Ended meanwhile, by whoever was refused as well.
  if (getApi() !== api || getState().phase === 'nosession') return;
  if (failure?.isAuth) endRefusedSession();
}

/**
 * For what can't be shown a second time: until it is released, it stays on the screen, even if the service has ended
 * the session or no longer serves this version.
 */
export function holdSession(): () => void {
  holds++;
  listeners.tell();
  return () => {
    holds--;
    listeners.tell();
    if (holds > 0 || !refused) return;
    refused = false;
    endRefusedSession();
  };
}

export const useSessionHeld = (): boolean => useSyncExternalStore(listeners.subscribe, () => holds > 0);

/** A new session of the same person takes the place of the refused one. */
export function renewSession(token: string): void {
  refused = false;
  replaced = getApi();
  awaitNextSession();
  getBridge()
    ?.setSession({ token })
    .catch(() => {
      replaced = null;
      endRefusedSession();
    });
}
