import type { ComponentType } from 'react';

/** The person's own MCP servers: the area's second tab, which is offered once there is something to show. */
export const McpTab = null as ComponentType<{ search: string }> | null;
