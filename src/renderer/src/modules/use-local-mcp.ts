import type { McpLocalState } from '@shared/bolm-bridge';
import { getBridge } from '@/store/state';
import { useBridgeState } from '@/ui/use-bridge-state';

/** How this computer's own MCP servers are. */
export const useLocalMcpState = (): McpLocalState | undefined => useBridgeState(getBridge()?.mcpLocal)[0];
