import type { McpLocalState } from '@shared/bolm-bridge';
import { useEffect, useState } from 'react';
import { getBridge } from '@/store/state';

/** How this computer's own MCP servers are; undefined until it has said so, and outside the desktop application. */
export function useLocalMcpState(): McpLocalState | undefined {
  const [state, setState] = useState<McpLocalState>();
  useEffect(() => {
    const local = getBridge()?.mcpLocal;
    if (!local) return;
    let wanted = true;
    void local.get().then(
      // What was pushed since is newer.
      (first) => wanted && setState((pushed) => pushed ?? first),
      () => {},
    );
    const stop = local.onState(setState);
    return () => {
      wanted = false;
      stop();
    };
  }, []);
  return state;
}
