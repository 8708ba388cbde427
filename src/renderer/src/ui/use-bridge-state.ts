import type { Unsubscribe } from '@shared/bolm-bridge';
import { useEffect, useState } from 'react';

interface Source<State> {
  get(): Promise<State>;
  onState(callback: (state: State) => void): Unsubscribe;
}

/** Returns a state of the application process. Undefined until it has loaded, and outside the desktop application. */
export function useBridgeState<State>(source: Source<State> | undefined) {
  const [state, setState] = useState<State>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bridge never changes
  useEffect(() => {
    source?.get().then(
      // A state that has been pushed in the meantime is newer.
      (first) => setState((pushed) => pushed ?? first),
      () => {},
    );
    return source?.onState(setState);
  }, []);
  return [state, setState] as const;
}
