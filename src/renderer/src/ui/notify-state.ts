import type { NotifyState } from '@shared/bolm-bridge';
import { useEffect } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';
import { getBridge } from '@/store/state';
import { useBridgeState } from './use-bridge-state';

const HIDDEN_KEY = 'bolm.notifyOffHidden';

export const isNotifyOffHidden = (): boolean => readStored(HIDDEN_KEY) === '1';
export const hideNotifyOff = (): void => writeStored(HIDDEN_KEY, '1');

/** Returns whether the operating system allows notifications. `unknown` until that has been reported. */
export function useNotifyState(): NotifyState {
  const bridge = getBridge();
  const [state = 'unknown'] = useBridgeState<NotifyState>(
    bridge && { get: bridge.notifyState, onState: bridge.onNotifyState },
  );
  useEffect(() => {
    // Notifications are allowed again. If they are switched off later, the notice about that appears again.
    if (state === 'ok') writeStored(HIDDEN_KEY, null);
  }, [state]);
  return state;
}
