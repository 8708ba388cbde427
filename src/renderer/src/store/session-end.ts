import { getBridge } from './state';

let holds = 0;
let refused = false;

/** The service no longer knows the session: back to the sign-in. */
export function endRefusedSession(): void {
  if (holds > 0) refused = true;
  else void getBridge()?.logout();
}

/**
 * For what can't be shown a second time: until it is released, a session that the service has ended stays on the
 * screen.
 */
export function holdSession(): () => void {
  holds++;
  return () => {
    holds--;
    if (holds > 0 || !refused) return;
    refused = false;
    endRefusedSession();
  };
}

/** A new session takes the place of the refused one. */
export const renewSession = (token: string): void => {
  refused = false;
  void getBridge()?.setSession({ token });
};
