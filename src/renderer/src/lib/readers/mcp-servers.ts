import { recordOf } from 'bolm-ui/fields';
import type { McpApproval, McpAuth, McpServer, McpTool } from '@/lib/records/mcp-servers';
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
    approval: oneOf<McpApproval>('always', 'risky', 'never'),
    tools: list(readTool),
    tools_count: number,
    agents: list(record<{ id: string; name: string }>({ id, name: text }, {})),
    agents_count: number,
    agents_available: number,
  },
);
