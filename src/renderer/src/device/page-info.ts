import type { BolmBridge, DevicePageInfo } from '@shared/bolm-bridge';
import { useState } from 'react';
import { getBridge } from '@/store/state';
import { useLoad } from '@/ui/use-load';

export const getDevicePageApi = (): BolmBridge['devicePage'] | undefined => getBridge()?.devicePage;

/** Loads information about this computer and the app. It is undefined while it loads, and null if that failed. */
export function useDevicePageInfo() {
  const [info, setInfo] = useState<DevicePageInfo | null>();
  const { overtake } = useLoad(null, async (isLatest) => {
    const answer =
      (await getDevicePageApi()
        ?.info()
        .catch(() => null)) ?? null;
    if (isLatest()) setInfo(answer);
  });
  const take = (newer: DevicePageInfo) => {
    overtake();
    setInfo(newer);
  };
  return [info, take] as const;
}
