import type { UpdateState } from '@shared/bolm-bridge';
import { useEffect, useState } from 'react';
import { currentLang } from '@/lib/texts/translate';
import { downloadPageUrl } from '@/lib/web-links';
import { getBridge, getPlatformConfig } from '@/store/state';
import type { ClientPolicy } from './client-policy';

/** The app can replace itself; store packages and development runs can't. */
export const updatesItself = (): boolean => Boolean(getBridge()?.update && getPlatformConfig()?.updates);

export function openDownloadPage(policy: ClientPolicy | null): void {
  const address = policy?.download_url ?? downloadPageUrl(currentLang());
  const bridge = getBridge();
  if (bridge) void bridge.openExternal(address);
  else window.open(address, '_blank', 'noopener');
}

/** Null until the first state arrives, and always without an updater. */
export function useUpdaterState(): UpdateState | null {
  const [state, setState] = useState<UpdateState | null>(null);
  useEffect(() => {
    const update = getBridge()?.update;
    if (!update) return;
    let ended = false;
    const take = (next: UpdateState) => {
      if (!ended) setState(next);
    };
    // A pushed state is newer than the one asked for.
    let pushed = false;
    const end = update.onState((next) => {
      pushed = true;
      take(next);
    });
    void Promise.resolve(update.get())
      .then((first) => {
        if (!pushed) take(first);
      })
      .catch(() => {});
    return () => {
      ended = true;
      end();
    };
  }, []);
  return state;
}
