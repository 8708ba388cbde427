import { useRef } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { McpServer } from '@/lib/records/mcp-servers';
import { keepMcpServer, watchForMcpServer } from '@/store/mcp-servers';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { type SetupForm, signInOf } from './form';
import { useSignIn } from './use-sign-in';

interface ConnectEvents {
  onConnected: (server: McpServer) => void;
  /** What the server itself says; a sign-in in the browser goes on. */
  onServerError: (detail?: string | null) => void;
  /** The service refused, or didn't answer. */
  onFailed: (text: string) => void;
  /** Nobody waits for a sign-in in a dialog that they have closed. */
  isOpen: () => boolean;
}

/** Connects a server of the internet, or signs in to a known one again, in the browser where it wants that. */
export function useConnect(server: McpServer | undefined, events: ConnectEvents) {
  const { onConnected, onServerError, onFailed, isOpen } = events;
  /** What an earlier try has made, as far as that is known. */
  const made = useRef<{ target: string; server: () => Promise<McpServer | undefined> } | null>(null);
  const signIn = useSignIn({ onConnected, onError: onServerError });

  /** `target` is the address as entered, `url` as the service has found it. */
  const connect = async (form: SetupForm, target: string, url = target) => {
    const api = getApi();
    if (!api) return;
    const find = watchForMcpServer((one) => one.url === url);
    const earlier = made.current?.target === target ? made.current : null;
    try {
      // One that was made and didn't work yet is not made twice.
      const before = server ?? (await earlier?.server());
      const answer = before
        ? api.reconnectMcpServer(before.id, signInOf(form))
        : api.createMcpServer({ url, name: form.name.trim(), auth_type: form.auth }, signInOf(form));
      const known = await keepMcpServer(answer.then((found) => found.server));
      made.current = { target, server: async () => known };
      const { authorize_url: page } = await answer;
      if (page) {
        if (isOpen()) signIn.start(known, page);
      } else if (known.state === 'ok') onConnected(known);
      else onServerError(known.last_error);
    } catch (failure) {
      onFailed(errorText(failure));
      if (!earlier && !toApiError(failure).refused) made.current = { target, server: find };
    }
  };
  return { signIn, connect };
}

/** Whether a failure says that the person has to register an application of their own. */
export const wantsOwnClient = (failure: string): boolean => /client-id/i.test(failure);
