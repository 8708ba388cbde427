import { handle } from '../ipc/door';
import type { LinkAccess } from './one-password';

/** Local MCP servers can't be reached yet: the page is told that this computer doesn't support them. */
export function registerMcpLocalIPC(_access: LinkAccess): void {
  handle('bolm:mcp-local-get', () => ({
    supported: false,
    enabled: false,
    keepAwake: false,
    awakeActive: false,
    linkId: '',
    deviceName: '',
    online: false,
    canEncrypt: false,
    servers: [],
  }));
}

export function mcpLocalAuthChanged(): void {}
