/*
 * Checks MCP servers, the result of probing an address, and which agents use a server.
 * `readMcpServerUse` builds on `readMcpServer`: without a usable server the whole answer is
 * dropped, while a bad agent only leaves the list.
 */
import { recordOf } from 'bolm-ui/fields';
import {
  MCP_APPROVAL_MODES,
  type McpAgentChoice,
  type McpAuth,
  type McpProbe,
  type McpServer,
  type McpServerUse,
  type McpTool,
} from '@/lib/records/mcp-servers';
import { flag, id, list, number, oneOf, orNull, record, text } from './reader';

const readTool = record<McpTool>(
  { name: id },
  { title: text, description: text, inputSchema: recordOf, annotations: recordOf },
);

export const readMcpServer = record<McpServer>(
  { id, name: text, module_name: text, state: text },
  {
    url: text,
    description: orNull(text),
    icon: orNull(text),
    location: oneOf('remote', 'local'),
    device: orNull(record<NonNullable<McpServer['device']>>({ id, name: text, online: flag }, {})),
    last_error: orNull(text),
    last_checked_at: orNull(text),
    auth_type: oneOf<McpAuth>('none', 'header', 'oauth'),
    header_name: orNull(text),
    // An unknown mode removes the field. `oneOf` would instead claim the first mode, which the
    // service never sent.
    approval: (value) => MCP_APPROVAL_MODES.find((mode) => mode === value),
    tools: list(readTool),
    tools_count: number,
    agents: list(record<{ id: string; name: string }>({ id, name: text }, {})),
    agents_count: number,
    agents_available: number,
  },
);

/**
 * The address is read with `id`, so that a probe with an empty one is dropped.
 */
export const readMcpProbe = record<McpProbe>(
  { url: id, auth: oneOf<McpAuth>('none', 'header', 'oauth') },
  {
    oauth: orNull(record<{ dcr: boolean }>({ dcr: flag }, {})),
    suggested_name: text,
    icon: orNull(text),
    server_info: orNull(record<{ title?: string; name?: string }>({}, { title: text, name: text })),
    transport: text,
    tools_count: number,
    redirect_uri: text,
  },
);

/**
 * The two switches have opposite defaults: if both are missing, the agent is active but not
 * enabled.
 */
const readAgent = record<McpAgentChoice>(
  { id, name: text, enabled: flag, is_active: (value) => value !== false },
  { runtime: text },
);

/**
 * For `blocked_tools`, null and a missing field both give null, while any other value that isn't a
 * list gives an empty list.
 */
export const readMcpServerUse = record<McpServerUse>(
  { server: readMcpServer, agents: list(readAgent), blocked_tools: orNull(list(text)) },
  {},
);
