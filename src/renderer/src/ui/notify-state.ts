import type { NotifyState } from '@shared/bolm-bridge';
import { useEffect } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';
import { getBridge } from '@/store/state';
import { useBridgeState } from './use-bridge-state';

const HIDDEN_KEY = 'bolm.notifyOffHidden';

export const isNotifyOffHidden = (): boolean => readStored(HIDDEN_KEY) === '1';
export const hideNotifyOff = (): void => writeStored(HIDDEN_KEY, '1');

/** Whether the operating system lets this app notify; `unknown` until it has said so. */
export function useNotifyState(): NotifyState {
  const bridge = getBridge();
  const [state = 'unknown'] = useBridgeState<NotifyState>(
    bridge && { get: bridge.notifyState, onState: bridge.onNotifyState },
  );
  useEffect(() => {
    // Allowed again: the notice may come back the next time they are switched off.
    if (state === 'ok') writeStored(HIDDEN_KEY, null);
  }, [state]);
  return state;
}
