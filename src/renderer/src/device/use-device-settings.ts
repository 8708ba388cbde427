import type { BolmBridge, DeviceSettingsView } from '@shared/bolm-bridge';
import { useCallback, useEffect } from 'react';
import { useLatestLoad } from '@/ui/use-latest-load';
import { useWindowFocus } from '@/ui/use-window-focus';

export type DeviceApi = BolmBridge['device'];

/** Returns what agents may do on this computer, and its state. `view` is null until it has loaded. */
export function useDeviceSettings(device: DeviceApi | undefined) {
  const {
    data: view,
    setData: setView,
    failure: error,
    load,
  } = useLatestLoad(device, async () => (device ? device.get() : null));
  const merge = useCallback(
    (news: Partial<DeviceSettingsView>) => setView((now) => now && { ...now, ...news }),
    [setView],
  );
  useEffect(() => device?.onState(merge), [device, merge]);

  const recheck = () =>
    void device?.macPermissions().then(
      (macPermissions) => merge({ macPermissions }),
      () => {},
    );
  // The person may have changed the permissions in the system's settings.
  useWindowFocus(recheck);

  return { view, error, load, merge, recheck };
}
