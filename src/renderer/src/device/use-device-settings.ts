import type { BolmBridge, DeviceSettingsView } from '@shared/bolm-bridge';
import { useCallback, useEffect, useState } from 'react';
import { useLoad } from '@/ui/use-load';
import { useWindowFocus } from '@/ui/use-window-focus';

export type DeviceApi = BolmBridge['device'];

/** This computer as agents know it; null until it has been read. */
export function useDeviceSettings(device: DeviceApi | undefined) {
  const [view, setView] = useState<DeviceSettingsView | null>(null);
  const [error, setError] = useState<unknown>(null);
  const merge = useCallback(
    (news: Partial<DeviceSettingsView>) => setView((now) => now && { ...now, ...news }),
    [],
  );

  const { load } = useLoad(device, async (isLatest) => {
    if (!device) return;
    setError(null);
    try {
      const answer = await device.get();
      if (isLatest()) setView(answer);
    } catch (failure) {
      if (isLatest()) setError(failure);
    }
  });
  useEffect(() => device?.onState(merge), [device, merge]);

  const recheck = () =>
    void device?.macPermissions().then(
      (macPermissions) => merge({ macPermissions }),
      () => {},
    );
  // What was allowed in the system's settings shows when the person comes back.
  useWindowFocus(recheck);

  return { view, error, load, merge, recheck };
}
