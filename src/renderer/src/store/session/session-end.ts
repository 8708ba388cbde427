import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import { toApiError } from '@/lib/api/api-error';
import { getApi, getBridge, getState } from '../state';
import { awaitNextSession } from './deferred';

let holds = 0;
let refused = false;
/** The API client of a session that is being replaced. Refusals of its requests are expected and ignored. */
let replaced: ApiClient | null | undefined = null;
const listeners = new Listeners('held session');

/** Signs out, because the service no longer accepts the session. Waits while `holdSession` keeps the page open. */
export function endRefusedSession(): void {
  if (getApi() === replaced) return;
  if (holds > 0) refused = true;
  else void getBridge()?.logout();
}

let asking: ApiClient | undefined;

/**
 * Finds out whether a refused request means that the service has ended the session. A single refusal may concern only
 * that request, but if the profile is refused too, the session has ended.
 */
export async function checkRefusedSession(): Promise<void> {
  const api = getApi();
  if (!api || asking === api) return;
  asking = api;
  const failure = await api.getProfile().then(() => null, toApiError);
  asking = undefined;
  // The session may have ended or been replaced during the request.
  if (getApi() !== api || getState().phase === 'nosession') return;
  if (failure?.isAuth) endRefusedSession();
}

/**
 * Keeps the page open until the returned function is called, even if the service has ended the session or no longer
 * supports this version. Used while the page shows something that can't be shown again, such as recovery codes.
 */
export function holdSession(): () => void {
  holds++;
  listeners.notify();
  return () => {
    holds--;
    listeners.notify();
    if (holds > 0 || !refused) return;
    refused = false;
    endRefusedSession();
  };
}

export const useSessionHeld = (): boolean => useSyncExternalStore(listeners.subscribe, () => holds > 0);

/** Replaces the session, which the service no longer accepts, with a new one of the same person. */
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
