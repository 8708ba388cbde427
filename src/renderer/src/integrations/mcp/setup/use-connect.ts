import { useRef } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { McpServer } from '@/lib/records/mcp-servers';
import { keepMcpServer, watchForMcpServer } from '@/store/agents/mcp-servers';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { type SetupForm, signInOf } from './form';
import { useSignIn } from './use-sign-in';

interface ConnectEvents {
  onConnected: (server: McpServer) => void;
  /** Called for an error that the server itself reports. A running sign-in in the browser continues. */
  onServerError: (detail?: string | null) => void;
  /** Called when the service refused the request or didn't respond. */
  onFailed: (text: string) => void;
  /** Whether the dialog is still open. If not, no sign-in page opens in the browser. */
  isOpen: () => boolean;
}

/** Connects an online server, or signs in to a known one again. If the server needs it, a sign-in page opens. */
export function useConnect(server: McpServer | undefined, events: ConnectEvents) {
  const { onConnected, onServerError, onFailed, isOpen } = events;
  /** Finds the server that an earlier attempt may have created. */
  const made = useRef<{ target: string; server: () => Promise<McpServer | undefined> } | null>(null);
  const signIn = useSignIn({ onConnected, onError: onServerError });

  /** `target` is the address that the person entered, `url` the one that the service has found there. */
  const connect = async (form: SetupForm, target: string, url = target) => {
    const api = getApi();
    if (!api) return;
    const find = watchForMcpServer((one) => one.url === url);
    const earlier = made.current?.target === target ? made.current : null;
    try {
      // Reuses the server from an earlier attempt that failed to connect, instead of creating it twice.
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

/** Returns whether an error says that the person has to register a client ID of their own. */
export const wantsOwnClient = (failure: string): boolean => /client-id/i.test(failure);
