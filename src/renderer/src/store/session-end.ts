import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import { awaitNextSession } from './deferred';
import { getBridge } from './state';

let holds = 0;
let refused = false;
const listeners = new Listeners('held session');

/** The service no longer knows the session: back to the sign-in. */
export function endRefusedSession(): void {
  if (holds > 0) refused = true;
  else void getBridge()?.logout();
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
  awaitNextSession();
  getBridge()?.setSession({ token }).catch(endRefusedSession);
}
