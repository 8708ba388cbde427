import type { Unsubscribe } from '@shared/bolm-bridge';
import { useEffect, useState } from 'react';

interface Link<State> {
  get(): Promise<State>;
  onState(callback: (state: State) => void): Unsubscribe;
}

/** How a link of this computer is; undefined until it has said so, and outside the desktop application. */
export function useLinkState<State>(link: Link<State> | undefined) {
  const [state, setState] = useState<State>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bridge stays the same as long as the page
  useEffect(() => {
    if (!link) return;
    let wanted = true;
    void link.get().then(
      // What was pushed since is newer.
      (first) => wanted && setState((pushed) => pushed ?? first),
      () => {},
    );
    const stop = link.onState(setState);
    return () => {
      wanted = false;
      stop();
    };
  }, []);
  return [state, setState] as const;
}
