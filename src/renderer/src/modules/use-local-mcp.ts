import type { McpLocalState } from '@shared/bolm-bridge';
import { getBridge } from '@/store/state';
import { useLinkState } from './use-link-state';

/** How this computer's own MCP servers are. */
export const useLocalMcpState = (): McpLocalState | undefined => useLinkState(getBridge()?.mcpLocal)[0];
