import { useState } from 'react';
import { useAttempt } from '@/ui/use-attempt';

/** Runs actions that take effect without the page's save button, one at a time. `busy` is the running one's name. */
export function useDeviceAction() {
  const { busy, error, attempt } = useAttempt();
  const [name, setName] = useState('');
  return {
    busy: busy ? name : null,
    error,
    run: (action: string, work: () => Promise<void>) =>
      attempt(() => {
        setName(action);
        return work();
      }),
  };
}

export type DeviceAction = ReturnType<typeof useDeviceAction>;
