import { handle } from '../ipc/door';

/** Local MCP servers can't be reached yet: the page is told that this computer doesn't support them. */
export function registerMcpLocalIPC(): void {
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
