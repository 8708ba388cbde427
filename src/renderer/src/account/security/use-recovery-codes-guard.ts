import { useEffect, useRef } from 'react';
import { whenWorkspaceReady } from '@/store/session/deferred';
import { holdSession } from '@/store/session/session-end';
import { openSaveGuard } from '@/ui/unsaved';

/**
 * The service shows recovery codes only once. From the request until the person has saved them, nothing closes their
 * dialog. A link or notification that would lead elsewhere is followed afterwards.
 */
export function useRecoveryCodesGuard(underWay: boolean): void {
  const kept = useRef(underWay);
  kept.current = underWay;
  const wanted = useRef<(() => void) | null>(null);
  useEffect(
    () =>
      openSaveGuard({
        guard: (go) => {
          if (kept.current) wanted.current = go;
          else go();
        },
        keep: () => {
          wanted.current = null;
        },
      }),
    [],
  );
  useEffect(() => {
    if (!underWay) return;
    const release = holdSession();
    return () => {
      release();
      const go = wanted.current;
      wanted.current = null;
      if (go) whenWorkspaceReady(go);
    };
  }, [underWay]);
}
