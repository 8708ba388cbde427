import type { OnscreenBridge } from '@shared/ipc/kinds/stage';
import { useEffect } from 'react';

export function StagePage({ bridge }: { bridge: OnscreenBridge }) {
  useEffect(() => bridge.ready(), [bridge]);
  return null;
}
