import type { Unsubscribe } from '@shared/bolm-bridge';
import { useEffect, useState } from 'react';

interface Source<State> {
  get(): Promise<State>;
  onState(callback: (state: State) => void): Unsubscribe;
}

/** What the application process tells; undefined until it has said so, and outside the desktop application. */
export function useBridgeState<State>(source: Source<State> | undefined) {
  const [state, setState] = useState<State>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bridge stays the same as long as the page
  useEffect(() => {
    source?.get().then(
      // What was pushed since is newer.
      (first) => setState((pushed) => pushed ?? first),
      () => {},
    );
    return source?.onState(setState);
  }, []);
  return [state, setState] as const;
}
