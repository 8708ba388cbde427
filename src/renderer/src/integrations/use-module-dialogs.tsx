import { useCallback, useState } from 'react';
import type { ModuleRecord } from '@/lib/records/modules';
import { needsModuleSettingsDialog } from '@/modules/connection';
import { ModuleSettingsDialog } from '@/modules/module-settings-dialog';
import { ModuleConnectDialog } from './module-connect-dialog';

interface OpenDialog {
  kind: 'connect' | 'settings';
  module: ModuleRecord;
  intent?: 'disconnect';
}

/** The dialogs that modules are connected with. `node` belongs into the view. */
export function useModuleDialogs(onChanged?: (module: ModuleRecord) => void) {
  const [open, setOpen] = useState<OpenDialog | null>(null);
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
  const props = { onClose: close, onChanged };
  const node =
    open?.kind === 'connect' ? (
      <ModuleConnectDialog {...props} module={open.module} />
    ) : open ? (
      <ModuleSettingsDialog
        {...props}
        name={open.module.module_name}
        initial={open.module}
        intent={open.intent}
      />
    ) : null;
  return { node, connect, openSettings };
}
