import type { CursorsBridge } from '@shared/ipc/kinds/cursors';
import { useEffect } from 'react';

export function CursorsPage({ bridge }: { bridge: CursorsBridge }) {
  useEffect(() => bridge.ready(), [bridge]);
  return null;
}
