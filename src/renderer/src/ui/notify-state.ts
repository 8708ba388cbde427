import type { NotifyState } from '@shared/bolm-bridge';
import { useEffect, useState } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';
import { getBridge } from '@/store/state';

const HIDDEN_KEY = 'bolm.notifyOffHidden';

export const isNotifyOffHidden = (): boolean => readStored(HIDDEN_KEY) === '1';
export const hideNotifyOff = (): void => writeStored(HIDDEN_KEY, '1');

/** Whether the operating system lets this app notify; `unknown` until it has said so. */
export function useNotifyState(): NotifyState {
  const [state, setState] = useState<NotifyState>('unknown');
  useEffect(() => {
    const bridge = getBridge();
    if (!bridge?.notifyState) return;
    let ended = false;
    const take = (next: NotifyState) => {
      if (ended) return;
      setState(next);
      // Allowed again: the notice may come back the next time they are switched off.
      if (next === 'ok') writeStored(HIDDEN_KEY, null);
    };
    const stop = bridge.onNotifyState?.(take);
    bridge.notifyState().then(take, () => {});
    return () => {
      ended = true;
      stop?.();
    };
  }, []);
  return state;
}
