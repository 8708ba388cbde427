import { failureOf } from 'bolm-ui/error-state';
import { useEffect, useRef } from 'react';
import { useStore } from '@/store/state';

/** The statuses of failures without a response, or with one from a gateway only. */
const UNREACHABLE = new Set<number | undefined>([0, 502, 503, 504]);

/** Retries by itself when the connection returns, if the service couldn't be reached. */
export function useRetryOnReconnect(failure: unknown, retry: (() => void) | undefined): void {
  const live = useStore(({ conn }) => conn === 'live');
  const wasLive = useRef(live);
  useEffect(() => {
    const returned = live && !wasLive.current;
    wasLive.current = live;
    if (returned && UNREACHABLE.has(failureOf(failure).status)) retry?.();
  });
}
