import type { OverlayBridge } from '@shared/ipc/kinds/capsule';
import { useEffect } from 'react';

export function CapsulePage({ bridge }: { bridge: OverlayBridge }) {
  useEffect(() => bridge.ready(), [bridge]);
  return null;
}
