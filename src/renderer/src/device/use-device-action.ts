import { useState } from 'react';
import { useAttempt } from '@/ui/use-attempt';

/** Runs actions that need no saving, one at a time. `busy` is the name of the running one. */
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
