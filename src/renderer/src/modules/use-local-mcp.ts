import type { McpLocalState } from '@shared/bolm-bridge';
import { getBridge } from '@/store/state';
import { useBridgeState } from '@/ui/use-bridge-state';

/** Returns the state of this computer's own MCP servers. */
export const useLocalMcpState = (): McpLocalState | undefined => useBridgeState(getBridge()?.mcpLocal)[0];
