import type { UpdateState } from '@shared/bolm-bridge';
import { currentLang } from '@/lib/texts/translate';
import { downloadPageUrl } from '@/lib/web-links';
import { getBridge, getPlatformConfig } from '@/store/state';
import { useBridgeState } from '@/ui/use-bridge-state';
import type { ClientPolicy } from './client-policy';

/** Returns whether the app can update itself. Store packages and development builds can't. */
export const updatesItself = (): boolean => Boolean(getBridge()?.update && getPlatformConfig()?.updates);

export function openDownloadPage(policy: ClientPolicy | null): void {
  const address = policy?.download_url ?? downloadPageUrl(currentLang());
  const bridge = getBridge();
  if (bridge) void bridge.openExternal(address);
  else window.open(address, '_blank', 'noopener');
}

/** Returns the state of the updater. Null until the first state arrives, and always null without an updater. */
export const useUpdaterState = (): UpdateState | null => useBridgeState(getBridge()?.update)[0] ?? null;
