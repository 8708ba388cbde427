import { useEffect } from 'react';
import { loadRuntimeStatus, updateRuntime } from '@/store/agents/runtimes';

const HELD_SECONDS = 25;
const AFTER_FAILURE_MS = 3000;
/**
 * The least time between the starts of two requests. It only matters if the service responds immediately instead of
 * holding the request open.
 */
const BETWEEN_STARTS_MS = 1000;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Polls until the person has confirmed a device code, on whatever device. */
export function useLoginPoll(isAwaiting: boolean): void {
  useEffect(() => {
    if (!isAwaiting) return;
    let gone = false;
    const isWanted = () => !gone;
    const poll = async () => {
      while (isWanted()) {
        const next = pause(BETWEEN_STARTS_MS);
        try {
          await updateRuntime('codex', (api) => api.codexComplete(HELD_SECONDS), isWanted);
        } catch {
          await pause(AFTER_FAILURE_MS);
          if (isWanted()) await loadRuntimeStatus('codex');
        }
        await next;
      }
    };
    void poll();
    return () => {
      gone = true;
    };
  }, [isAwaiting]);
}
