import type { CatBridge } from '@shared/ipc/kinds/cat';
import { useEffect } from 'react';

export function CatPage({ bridge }: { bridge: CatBridge }) {
  useEffect(() => bridge.ready(), [bridge]);
  return null;
}
