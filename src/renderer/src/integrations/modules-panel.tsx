import { ModuleDetailPanel } from './module-detail-panel';
import { useModuleDialogs } from './use-module-dialogs';
import './texts';
import './modules-area.css';

/** A module beside the work. */
export function ModulesPanel({ id }: { id: string }) {
  const { node, connect, openSettings } = useModuleDialogs();
  return (
    <>
      <ModuleDetailPanel name={id} onConnect={connect} onSettings={openSettings} />
      {node}
    </>
  );
}
