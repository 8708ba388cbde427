import { handle } from '../ipc/door';
import { runAtQuit } from '../quit/run-at-quit';
import { onPersonKnown } from '../session/session';
import { onReadLate } from '../settings/settings-file';
import { lookUpDeviceName } from './device-name';
import { forgetServer, saveServer, testDraft } from './mcp/edit';
import { changed, getState, prepare, quit, start, stop } from './mcp/link';
import { mcpFile } from './mcp/store';

/** Lets agents use MCP servers that only this computer can reach. They must already run: no program is ever started. */
export function registerMcpLocalIPC(): void {
  handle('bolm:mcp-local-get', getState);
  handle('bolm:mcp-local-prepare', prepare);
  handle('bolm:mcp-local-test', ({ draft, id }) => testDraft(draft, id));
  handle('bolm:mcp-local-save', ({ id, draft }) => saveServer(id, draft));
  handle('bolm:mcp-local-forget', forgetServer);
  handle('bolm:mcp-local-set-enabled', (on) => {
    mcpFile().set('enabled', on);
    if (!on) void stop();
    start();
    return getState();
  });
  handle('bolm:mcp-local-set-keep-awake', (on) => {
    mcpFile().set('keepAwake', on);
    changed();
    return getState();
  });
  runAtQuit(quit);
  onPersonKnown(changed);
  onReadLate(start);
  void lookUpDeviceName().then(changed);
  start();
}

/** Closes the connections of the person who was signed in, and opens those of the current one. */
export function mcpLocalAuthChanged(): void {
  void stop();
  start();
}
