import { useState } from 'react';
import { useAttempt } from '@/ui/use-attempt';

/** What the page does at once, one at a time; `busy` names it. */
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
