import { Listeners } from 'bolm-ui/listeners';
import { useEffect, useState, useSyncExternalStore } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import { toApiError } from '@/lib/api/api-error';
import { getApi, getBridge, getState } from '../state';
import { awaitNextSession } from './deferred';

/** The number of views for which the whole page must stay open, and of those that only have unsaved edits. */
const holds = { page: 0, edits: 0 };
/** The API client of a session that is being replaced. Refusals of its requests are expected and ignored. */
let replaced: ApiClient | null | undefined = null;
const listeners = new Listeners('held session');

/** Signs out, because the service no longer accepts the session. Waits while `holdSession` keeps the page open. */
export function endRefusedSession(): void {
  const api = getApi();
  if (!api || api === replaced || getState().phase === 'nosession') return;
  if (holds.page + holds.edits === 0) return void getBridge()?.logout();
  // The page may stay open for hours, and the service would refuse all its requests.
  api.ended = true;
  api.live?.close();
  listeners.notify();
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
  if (getApi() === api && failure?.isAuth) endRefusedSession();
}

/**
 * Keeps the page open until the returned function is called, even if the service has ended the session or no longer
 * supports this version. Used while the page shows something that can't be shown again, such as recovery codes.
 * For unsaved edits, it delays only the sign-out.
 */
export function holdSession(kind: keyof typeof holds = 'page'): () => void {
  holds[kind]++;
  listeners.notify();
  return () => {
    holds[kind]--;
    listeners.notify();
    if (holds.page + holds.edits === 0 && getApi()?.ended) endRefusedSession();
  };
}

export const useSessionHeld = (): boolean => useSyncExternalStore(listeners.subscribe, () => holds.page > 0);

/** Whether the service has ended the session, and only unsaved edits keep the page open. */
export const useSessionEnded = (): boolean =>
  useSyncExternalStore(listeners.subscribe, () => {
    const api = getApi();
    return api?.ended === true && api !== replaced && holds.page === 0;
  });

/** Delays the sign-out while there are unsaved edits, so that the person can still copy them. */
export function useHoldForEdits(edited: boolean): void {
  const [held, setHeld] = useState(edited);
  // Once the session has ended, only closing the form releases the page. The edits may be gone just for a moment, while
  // they are being saved or the person clears a field to rewrite it.
  if (edited !== held && (edited || !getApi()?.ended)) setHeld(edited);
  useEffect(() => (held ? holdSession('edits') : undefined), [held]);
}

/** Replaces the session, which the service no longer accepts, with a new one of the same person. */
export function renewSession(token: string): void {
  replaced = getApi();
  awaitNextSession();
  getBridge()
    ?.setSession({ token })
    .catch(() => {
      replaced = null;
      endRefusedSession();
    });
}
