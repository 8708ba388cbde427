import { useCallback, useEffect, useRef, useState } from 'react';
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { getApi, getBridge } from '@/store/state';
import { useIsMounted } from '@/ui/use-is-mounted';
import { oauthErrorText } from './connection';

const POLL_MS = 2500;
const RETURN_LINK = /^zavi-bolm:\/\/modules\/([\w-]+)(?:\?(.*))?$/i;

/** The module's state before the sign-in began. */
type Baseline = Pick<ModuleRecord, 'connected' | 'updated_at'>;

interface SignInEvents {
  onConnected: (module: ModuleRecord) => void;
  onFailed: (text: string) => void;
}

/**
 * Lets the person sign in to the provider in the browser. Any web page can open the link that leads back to this app,
 * so the sign-in only counts as successful once the module's record says so.
 */
export function useBrowserSignIn(name: string, given: SignInEvents) {
  const [address, setAddress] = useState<string | null>(null);
  const baseline = useRef<Baseline | null>(null);
  const isHere = useIsMounted();
  const events = useRef(given);
  events.current = given;

  const stop = useCallback(() => {
    baseline.current = null;
    setAddress(null);
  }, []);

  /** Checks the module's record. Resolves to whether the wait for the sign-in has ended. */
  const check = useCallback(async () => {
    const before = baseline.current;
    if (!before) return true;
    const module = await getApi()!.getBolmModule(name);
    if (baseline.current !== before) return true;
    if (!module.connected || (before.connected && module.updated_at === before.updated_at)) return false;
    stop();
    events.current.onConnected(module);
    return true;
  }, [name, stop]);

  const start = useCallback(
    async (module: ModuleRecord, hash?: string) => {
      const page = await getApi()!.startModuleOAuth(name, hash);
      if (!isHere()) return;
      baseline.current = { connected: module.connected, updated_at: module.updated_at };
      setAddress(page);
      openUrlExternally(page);
    },
    [name, isHere],
  );

  useEffect(
    () => () => {
      baseline.current = null;
    },
    [],
  );

  const waiting = address !== null;
  useEffect(() => {
    if (!waiting) return;
    const look = () => void check().catch(() => {});
    const timer = setInterval(look, POLL_MS);
    window.addEventListener('focus', look);
    const endLinks = getBridge()?.onDeepLink((link) => {
      const [, key, query] = RETURN_LINK.exec(link) ?? [];
      if (key !== name) return;
      const answer = new URLSearchParams(query);
      if (answer.get('status') === 'ok') return look();
      stop();
      const why = oauthErrorText(answer.get('error') ?? '');
      events.current.onFailed(`${translate('modmgr.oauthFailed')}: ${why}`);
    });
    return () => {
      clearInterval(timer);
      window.removeEventListener('focus', look);
      endLinks?.();
    };
  }, [waiting, name, check, stop]);

  return { waiting, start, check, reopen: () => address && openUrlExternally(address) };
}
