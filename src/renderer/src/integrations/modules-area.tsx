/*
 * Puts together the modules view, with a header, two tabs and the body for the chosen tab. It
 * holds the tab, the search text and the unfolded lists, and passes them down. Module records come
 * from a hook and are divided into sections on each rendering, while the MCP servers come from the
 * store. Connecting and setting up go through one shared dialogs hook, whose node is rendered
 * beside the content so that it's there for both tabs.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { useBolmModules } from '@/modules/use-modules';
import { loadMcpServers } from '@/store/agents/mcp-servers';
import { closeAreaPanel } from '@/store/panels';
import { useStore } from '@/store/state';
import { AreaHeader } from '@/ui/area/area-header';
import { AreaEmptyState, ErrorFull } from '@/ui/area/area-states';
import { AreaTabs } from '@/ui/area/area-tabs';
import { AreaView } from '@/ui/area/area-view';
import { errorMainText } from '@/ui/errors';
import { type ModulesTab, onModulesTab, takePendingModulesTab } from '@/ui/window-events';
import { McpServerList } from './mcp/mcp-server-list';
import { moduleSections } from './module-sections';
import { ModulesAreaSkeleton } from './modules-area-skeleton';
import { ModulesList, type Unfolded } from './modules-list';
import { useModuleDialogs } from './use-module-dialogs';
import './texts';
import './modules-area.css';

/**
 * Stands in for the records until they have loaded, so that the sections can be computed before
 * then.
 */
const NONE: ModuleRecord[] = [];

/** The view with the modules and MCP servers that the person's agents can use. */
export function ModulesArea() {
  const [tab, setTab] = useState<ModulesTab>('org');
  // Shared by both tabs, and therefore cleared on each switch: a word typed for modules would
  // otherwise filter the servers.
  const [search, setSearch] = useState('');
  // Kept here, so that expanded lists stay expanded while the person looks at the other tab.
  const [unfolded, setUnfolded] = useState<Unfolded>({ openGroups: [], allTiles: false, allRows: false });
  const modules = useBolmModules();
  const dialogs = useModuleDialogs(modules.replace);
  // Undefined until the store has a list, and then the tab shows no number.
  const servers = useStore((state) => state.mcpServers?.length);

  // A layout effect runs before the browser paints, so a view opened for a certain tab doesn't
  // flash the default one first.
  useLayoutEffect(() => {
    // Covers a request made before this view was mounted. Later requests arrive through the
    // listener below.
    const wished = takePendingModulesTab();
    if (wished) setTab(wished);
    // The returned function is the effect's clean-up, so the listener ends with the view.
    return onModulesTab((next) => {
      setTab(next);
      setSearch('');
    });
  }, []);
  useEffect(() => {
    void loadMcpServers();
    // The side panel belongs to this view, so it is closed when the view goes away.
    return () => closeAreaPanel('modules');
  }, []);

  const { data, err } = modules;
  const sections = moduleSections(data ?? NONE, search);
  const showsMcp = tab === 'mcp';
  // An error counts as a failure of the view only if there are no records. If a reload fails
  // later, the list stays and shows a bar above it.
  const failed = !data && err !== null;
  // Goes by the visible modules and not by those found, so a search without hits isn't taken for
  // an empty list and the search field stays.
  const isEmpty = !showsMcp && data !== null && sections.visible.length === 0;
  const count = showsMcp ? (servers ?? 0) : sections.connected.length;

  // The order of the cases matters. The MCP tab comes first because it doesn't need module
  // records. The failure has to come before the test for missing data, since data is missing in
  // both cases and the skeleton would otherwise hide the error.
  const content = () => {
    if (showsMcp) return <McpServerList search={search} onSetup={dialogs.setUpMcp} />;
    if (failed) {
      return (
        <ErrorFull
          text={translate('arm.loadErr')}
          detail={errorMainText(err)}
          cause={err}
          onRetry={modules.reload}
        />
      );
    }
    if (!data) return <ModulesAreaSkeleton />;
    // The wrapper calls setUpMcp without an argument, whatever the button passes to its handler.
    const connectMcp = { label: translate('arm.connectMcp'), onClick: () => dialogs.setUpMcp() };
    if (isEmpty) {
      return (
        <AreaEmptyState
          title={translate('empty.modules.title')}
          text={translate('arm.empty')}
          primary={connectMcp}
        />
      );
    }
    return (
      <ModulesList
        sections={sections}
        modules={modules}
        unfolded={unfolded}
        setUnfolded={setUnfolded}
        onConnect={dialogs.connect}
        connectMcp={connectMcp}
        onClearSearch={() => setSearch('')}
      />
    );
  };

  return (
    <AreaView label={translate('arm.title')} tour="modules-area">
      {() => (
        <>
          <AreaHeader
            title={translate('arm.title')}
            titleTip={translate('arm.tip')}
            count={data && !isEmpty ? count : undefined}
            search={
              failed || isEmpty
                ? undefined
                : {
                    value: search,
                    placeholder: translate(showsMcp ? 'arm.searchMcp' : 'arm.search'),
                    onChange: setSearch,
                  }
            }
            plus={{ label: translate('arm.addMcp'), onClick: () => dialogs.setUpMcp() }}
            below={
              !failed && (
                <AreaTabs
                  label={translate('arm.tabs')}
                  value={tab}
                  onChange={(next) => {
                    setTab(next);
                    setSearch('');
                  }}
                  items={[
                    {
                      id: 'org',
                      label: translate('arm.tabMine'),
                      n: data ? sections.connected.length : undefined,
                    },
                    { id: 'mcp', label: translate('arm.tabMcp'), n: servers },
                  ]}
                />
              )
            }
          />
          <div className="ar-body bw-scroll">{content()}</div>
          {dialogs.node}
        </>
      )}
    </AreaView>
  );
}
