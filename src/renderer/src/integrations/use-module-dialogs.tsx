/*
 * Keeps track of which one of three dialogs is open: connecting a module, its settings or the
 * setup of an MCP server. The returned functions only set that state, and `node` is the matching
 * dialog or null. Since there is a single state, opening one dialog replaces another.
 */
import { useCallback, useState } from 'react';
import type { McpServer } from '@/lib/records/mcp-servers';
import type { ModuleRecord } from '@/lib/records/modules';
import { needsModuleSettingsDialog } from '@/modules/connection';
import { ModuleSettingsDialog } from '@/modules/module-settings-dialog';
import { McpServerSetupDialog } from './mcp/setup/setup-dialog';
import { ModuleConnectDialog } from './module-connect-dialog';

/**
 * `intent` is only passed on to the settings dialog. An `mcp` entry without `server` opens the
 * setup with no existing server.
 */
type OpenDialog =
  | { kind: 'connect' | 'settings'; module: ModuleRecord; intent?: 'disconnect' }
  | { kind: 'mcp'; server?: McpServer };

/** Returns functions that open the dialogs for modules and MCP servers. The view has to render `node`. */
export function useModuleDialogs(onChanged?: (module: ModuleRecord) => void) {
  const [open, setOpen] = useState<OpenDialog | null>(null);
  // The outer function is the initialiser that React calls, the inner one is the value it keeps.
  // `close` therefore stays the same function across renders.
  const [close] = useState(() => () => setOpen(null));
  const connect = useCallback(
    (module: ModuleRecord) =>
      setOpen({ kind: needsModuleSettingsDialog(module) ? 'settings' : 'connect', module }),
    [],
  );
  const openSettings = useCallback(
    (module: ModuleRecord, intent?: 'disconnect') => setOpen({ kind: 'settings', module, intent }),
    [],
  );
  const setUpMcp = useCallback((server?: McpServer) => setOpen({ kind: 'mcp', server }), []);
  const props = { onClose: close, onChanged };
  const node =
    open?.kind === 'mcp' ? (
      <McpServerSetupDialog key={open.server?.id} server={open.server} onClose={close} />
    ) : open?.kind === 'connect' ? (
      <ModuleConnectDialog {...props} module={open.module} />
    ) : open ? (
      <ModuleSettingsDialog
        {...props}
        name={open.module.module_name}
        initial={open.module}
        intent={open.intent}
      />
    ) : null;
  return { node, connect, openSettings, setUpMcp };
}
