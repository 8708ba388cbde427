import { cx } from 'bolm-ui/cx';
import { useState } from 'react';
import { AreaErrorBoundary } from '@/frame/area-error-boundary';
import { NewChannelDialog } from '@/frame/new-channel-dialog';
import { PanelResizer, SidebarResizer } from '@/frame/resizers';
import { SearchPalette } from '@/frame/search-palette';
import { Sidebar } from '@/frame/sidebar';
import { translate } from '@/lib/texts/translate';
import { RunTraceProvider } from '@/runs/run-trace-provider';
import { SettingsView } from '@/settings/settings-view';
import { closeAgentColumn, currentPanel, openNewAgent } from '@/store/panels';
import { useStore } from '@/store/state';
import { LaterPanel } from './later';
import { MainArea } from './main-area';
import { usePanelEscape } from './panel-escape';
import type { FullView } from './root';
import { SidePanel } from './side-panel';
import './shell.css';

interface WorkspaceLayoutProps {
  view: FullView;
  setView: (view: FullView) => void;
}

export function WorkspaceLayout({ view, setView }: WorkspaceLayoutProps) {
  const [paletteOpen, setPaletteOpen] = useState(false);
  const panelKind = useStore((state) => currentPanel(state)?.kind ?? null);
  const panelId = useStore((state) => currentPanel(state)?.id ?? null);
  const agentCol = useStore((state) => state.agentCol);
  const fromActivity = useStore(
    (state) => state.runPanelId !== null && state.panelBack.some((entry) => entry.kind === 'activity'),
  );
  usePanelEscape(view !== null);

  const openChannelDialog = () => setView({ kind: 'channel' });
  const openSettingsView = () => setView({ kind: 'settings' });
  return (
    <RunTraceProvider>
      <div
        className={cx('shell')}
        data-panel={panelKind ?? undefined}
        data-col={agentCol && !panelKind ? 'on' : undefined}
        data-panel-col={fromActivity ? '' : undefined}
      >
        <div className="titlebar-drag" />
        <Sidebar
          onNewAgent={() => openNewAgent()}
          onNewChannel={openChannelDialog}
          onSettings={openSettingsView}
          onPalette={() => setPaletteOpen(true)}
        />
        <SidebarResizer panel={panelKind} />
        <AreaErrorBoundary className="area-boundary--main">
          <MainArea />
        </AreaErrorBoundary>
        {panelKind && !fromActivity && <PanelResizer />}
        {agentCol && !panelKind && (
          <AreaErrorBoundary className="ap-col" resetKey={`${agentCol.kind}-${agentCol.n}`}>
            <LaterPanel title={translate('later.title')} onClose={closeAgentColumn} />
          </AreaErrorBoundary>
        )}
        {panelKind && panelId && (
          <AreaErrorBoundary className="panel" resetKey={panelKind}>
            <SidePanel kind={panelKind} id={panelId} />
          </AreaErrorBoundary>
        )}
        {view?.kind === 'channel' && <NewChannelDialog onClose={() => setView(null)} />}
        {paletteOpen && (
          <SearchPalette
            onClose={() => setPaletteOpen(false)}
            onNewChannel={openChannelDialog}
            onNewAgent={() => openNewAgent()}
            onSettings={openSettingsView}
          />
        )}
        {view?.kind === 'settings' && (
          <SettingsView section={view.section ?? null} onClose={() => setView(null)} />
        )}
      </div>
    </RunTraceProvider>
  );
}
