import type { IslandBridge } from '@shared/ipc/kinds/island';
import { useEffect } from 'react';

export function IslandPage({ bridge }: { bridge: IslandBridge }) {
  useEffect(() => bridge.ready(), [bridge]);
  return null;
}
