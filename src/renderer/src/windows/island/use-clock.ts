import type { IslandState } from '@shared/ipc/kinds/island';
import { useEffect, useMemo, useState } from 'react';

const RUNNING = ['control', 'approval', 'agents'];

/** Returns the application process's time. It is updated every second only while times are visible. */
export function useIslandClock(state: IslandState | null, shown: boolean): number {
  const offset = useMemo(() => (state ? state.now - Date.now() : 0), [state]);
  const [sample, setSample] = useState(Date.now);
  const runs = shown && state !== null && RUNNING.includes(state.kind);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new state needs the current time.
  useEffect(() => {
    setSample(Date.now());
    if (!runs) return;
    const timer = setInterval(() => setSample(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [runs, state]);
  return sample + offset;
}
