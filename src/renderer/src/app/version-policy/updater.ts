import type { UpdateState } from '@shared/bolm-bridge';
import { currentLang } from '@/lib/texts/translate';
import { downloadPageUrl } from '@/lib/web-links';
import { getBridge, getPlatformConfig } from '@/store/state';
import { useBridgeState } from '@/ui/use-bridge-state';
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
export const useUpdaterState = (): UpdateState | null => useBridgeState(getBridge()?.update)[0] ?? null;
