/*
 * Runs a browser sign-in for one server at a time and reports the outcome through callbacks.
 * `start` records the state the server had and opens the page. From then on a timer, window focus,
 * matching deep links and changes in the store all lead to the same comparison with that record.
 * The ref is what callbacks read at once, while the state copy drives rendering and the effects.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { McpServer } from '@/lib/records/mcp-servers';
import { openUrlExternally } from '@/rich-text/links';
import { mcpServersAwaitingSignIn } from '@/store/agents/mcp-servers';
import { getApi, getBridge, useStore } from '@/store/state';

const POLL_MS = 2500;

interface Pending {
  id: string;
  page: string;
  /** When the service had last checked the server before the sign-in began. */
  checkedAt: string | null | undefined;
  error: string | null | undefined;
}

interface SignInEvents {
  onConnected: (server: McpServer) => void;
  /** Called for an error from the server. The sign-in still continues. */
  onError: (error: string) => void;
}

/** Opens a sign-in page in the browser, and waits until the server is connected. */
export function useSignIn(given: SignInEvents) {
  const [pending, setPending] = useState<Pending | null>(null);
  const current = useRef<Pending | null>(null);
  const events = useRef(given);
  // Refreshed on each render, so that the unchanging `look` calls the latest callbacks.
  events.current = given;
  const id = pending?.id;
  const stored = useStore(({ mcpServers }) =>
    id ? mcpServers?.find((server) => server.id === id) : undefined,
  );

  /** Reports that the server is connected or has a new error. Returns false if neither is the case. */
  const look = useCallback((server: McpServer): boolean => {
    const before = current.current;
    if (!before) return true;
    const { state, last_checked_at, last_error } = server;
    if (state === 'ok') {
      // An `ok` with the old check time may date from before the sign-in, so it isn't a success
      // yet. If the sign-in began at T1, `ok` at T1 keeps waiting and `ok` at T2 ends the wait.
      if (last_checked_at === before.checkedAt) return false;
      // Cleared before the callback, so a second answer finds no attempt and can't report the
      // connection twice.
      current.current = null;
      setPending(null);
      events.current.onConnected(server);
      return true;
    }
    if (!last_error || last_error === before.error) return false;
    // The reported error becomes the new baseline, so polling that returns the same text stays
    // quiet.
    before.error = last_error;
    events.current.onError(last_error);
    return true;
  }, []);

  const check = useCallback(async () => {
    const before = current.current;
    if (!before) return true;
    const server = await getApi()!.getMcpServer(before.id);
    // An answer for an attempt that has ended or been replaced in the meantime is dropped and
    // counts as settled.
    return current.current !== before || look(server);
  }, [look]);

  useEffect(() => {
    if (stored) look(stored);
  }, [stored, look]);

  useEffect(() => {
    if (!id) return;
    mcpServersAwaitingSignIn.add(id);
    // A failed poll is ignored because the next tick asks again. Direct callers of `check` do get
    // the rejection.
    const ask = () => void check().catch(() => {});
    const timer = setInterval(ask, POLL_MS);
    window.addEventListener('focus', ask);
    const endLinks = getBridge()?.onDeepLink((link) => {
      if (/^zavi-bolm:\/\/mcp\//i.test(link)) ask();
    });
    return () => {
      mcpServersAwaitingSignIn.delete(id);
      clearInterval(timer);
      window.removeEventListener('focus', ask);
      endLinks?.();
    };
  }, [id, check]);
  useEffect(
    () => () => {
      current.current = null;
    },
    [],
  );

  const start = ({ id, last_checked_at: checkedAt, last_error: error }: McpServer, page: string) => {
    const next = { id, page, checkedAt, error };
    current.current = next;
    setPending(next);
    openUrlExternally(page);
  };
  return {
    waiting: pending !== null,
    start,
    check,
    reopen: () => pending && openUrlExternally(pending.page),
  };
}
