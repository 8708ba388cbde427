/*
 * Chooses what a module page shows while its data is loading, missing, failed or ready, so that
 * the pages only describe the ready case. ModulePane builds on ConnectionsPane and narrows the
 * loaded list to the one module that the column's item key names, together with its draft.
 */
import type { ReactNode } from 'react';
import type { AgentModule } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { SectionError } from '@/ui/section-states';
import { useCol } from '../column/column-context';
import { AgentPaneScroll, AgentPaneSkeleton } from '../column/pane';
import type { ConnectionsState } from './agent-connections';
import type { ModuleConnectionDraft } from './connection-rules';

interface ConnectionsPaneProps {
  conns: ConnectionsState & { reload: () => void };
  children: (modules: readonly AgentModule[]) => ReactNode;
}

/** The frame of all pages about an agent's modules. Renders `children` once the modules are loaded. */
export function ConnectionsPane({ conns: { data, loadError, reload }, children }: ConnectionsPaneProps) {
  // Loaded data comes first, so a load error that exists beside it doesn't replace the content.
  // Without data and without an error, loading is still under way. An error marked `isMissing`
  // gets a quiet text with no retry.
  const content = () => {
    if (data) return children(data);
    if (!loadError) return <AgentPaneSkeleton />;
    if (loadError.isMissing) return <p className="ap-quiet">{translate('mods.missing')}</p>;
    return <SectionError error={loadError} title={translate('mods.loadFailed')} onRetry={reload} />;
  };
  return <AgentPaneScroll>{content()}</AgentPaneScroll>;
}

interface ModulePaneProps extends Pick<ConnectionsPaneProps, 'conns'> {
  children: (module: AgentModule, draft: ModuleConnectionDraft) => ReactNode;
}

/** The frame of the pages about a single module, the column's current item. */
export function ModulePane({ conns, children }: ModulePaneProps) {
  const { itemKey } = useCol();
  return (
    <ConnectionsPane conns={conns}>
      {(modules) => {
        const module = modules.find((each) => each.module_name === itemKey);
        // Stays undefined if the key matches no module or the module has no draft entry. Both
        // cases end in the same text below, so `children` can rely on getting both values.
        const draft = module && conns.draft[module.module_name];
        return draft ? children(module, draft) : <p className="ap-quiet">{translate('ac.mods.gone')}</p>;
      }}
    </ConnectionsPane>
  );
}
