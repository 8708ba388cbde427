import { failureOf } from 'bolm-ui/error-state';
import { useEffect, useRef } from 'react';
import { useStore } from '@/store/state';

/** Retries by itself when the connection returns, if the failure was caused by a missing connection. */
export function useRetryOnReconnect(failure: unknown, retry: (() => void) | undefined): void {
  const live = useStore(({ conn }) => conn === 'live');
  const wasLive = useRef(live);
  useEffect(() => {
    const returned = live && !wasLive.current;
    wasLive.current = live;
    if (returned && failureOf(failure).status === 0) retry?.();
  });
}
