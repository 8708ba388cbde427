import type { IslandState } from '@shared/ipc/kinds/island';
import { useEffect, useMemo, useState } from 'react';

const RUNNING = ['control', 'approval', 'agents'];

/** The application process's time. It goes on only where running times are shown. */
export function useIslandClock(state: IslandState | null, shown: boolean): number {
  const offset = useMemo(() => (state ? state.now - Date.now() : 0), [state]);
  const [sample, setSample] = useState(Date.now);
  const runs = shown && state !== null && RUNNING.includes(state.kind);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each state is drawn with its own time.
  useEffect(() => {
    setSample(Date.now());
    if (!runs) return;
    const timer = setInterval(() => setSample(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [runs, state]);
  return sample + offset;
}
