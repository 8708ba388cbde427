/*
 * Puts the workspace together: the sidebar, the main area and either a side panel or the agent
 * column, with the settings drawn over them and a row of dialogs and hosts behind. What is open
 * comes from the store and from `useSettingsOver`; local state holds just the new-channel dialog
 * and the search palette. The values derived at the top of the component feed the hooks for keys,
 * focus and inertness as well as the layout, so a change to one of them affects both.
 */
import { Dialog } from 'bolm-ui/dialog';
import { useCallback, useEffect, useState } from 'react';
import { InvitationDialog } from '@/account/invitation-dialog';
import { LegalConsentGate } from '@/account/legal-consent-dialog';
import { IslandSync } from '@/agents/island-sync';
import { ScreenHost } from '@/agents/screen/screen-host';
import { TemplateHosts } from '@/agents/templates/template-hosts';
import { type AgentEditorRequest, onOpenAgentEditor } from '@/conversation/open-agent-editor';
import { LongApprovalHost } from '@/device/long-approval/long-approval-host';
import { useNavHistory } from '@/frame/nav-history';
import { NavHistoryButtons } from '@/frame/nav-history-buttons';
import { NewChannelDialog } from '@/frame/new-channel-dialog';
import { PanelResizer, SidebarResizer } from '@/frame/resizers';
import { SearchPalette } from '@/frame/search-palette';
import { Sidebar } from '@/frame/sidebar';
import { ProductTour } from '@/frame/tour/product-tour';
import { translate } from '@/lib/texts/translate';
import { PrivacyFeedbackHost } from '@/privacy/feedback-host';
import { RunTraceProvider } from '@/runs/run-trace-provider';
import { SettingsView } from '@/settings/settings-view';
import { openMainViewId } from '@/store/main-views';
import { currentPanel, openAgentPage, openNewAgent, trackPanelClicks } from '@/store/panels';
import { switchContext } from '@/store/session/orgs';
import { useStore } from '@/store/state';
import { AreaCrash, AreaErrorBoundary } from '@/ui/area-error-boundary';
import { ErrorBoundary } from '@/ui/error-boundary';
import { leaveSettings } from '@/ui/leave-settings';
import { TruncationTooltip } from '@/ui/truncation-tooltip';
import { CallHost } from './call-host';
import { useFailedSends } from './failed-sends';
import { MainArea } from './main-area';
import { McpAgentsHost } from './mcp-agents-host';
import { usePanelEscape } from './panel-escape';
import { useFocusInPanel, useFocusOnArrival, useReturnFromPanel } from './place-focus';
import { useSessionEndNotice } from './session-end-notice';
import { useSettingsOver } from './settings-over';
import { SetupFlows } from './setup-flows';
import { useShellKeys } from './shell-keys';
import { SidePanel } from './side-panel';
import { UpdateBanner } from './update-banner';
import { useInertBehindSettings } from './use-inert-behind-settings';
import { ViewAnnouncement } from './view-announcement';
import { AgentColumn } from './views';
import './shell.css';

/**
 * The switch is handed to `leaveSettings` as a callback instead of being started here, so the
 * settings get their turn before the organisation changes.
 */
const enterOrg = (orgId: string) => leaveSettings(() => void switchContext(orgId));
/**
 * Takes no parameters, so whatever the sidebar or the palette passes to its callback does not
 * reach `openNewAgent`.
 */
const newAgent = () => openNewAgent();

/**
 * A request that names no page opens 'overview'; `versionId` is passed on even when it is
 * undefined.
 */
const openEditor = ({ agentId, page = 'overview', versionId }: AgentEditorRequest) =>
  openAgentPage(agentId, page, { versionId });

/**
 * Error boundaries keep a crash local. The sidebar and the palette show a message with a retry,
 * while the island sync and the template, MCP and screen hosts render nothing after an error. The
 * boundaries around the main area, the column and the panel get a `resetKey` built from what they
 * show, so that moving to another place or panel does not leave the old error standing. The
 * settings are keyed by `settings.n`, so a new number mounts them afresh.
 */
export function WorkspaceLayout() {
  const { settings, open: openSettings, close: closeSettings } = useSettingsOver();
  // The dialog and the palette are mounted only while their flag is true, so each opening starts
  // with fresh local state.
  const [newChannel, setNewChannel] = useState(false);
  const [paletteOpen, setPaletteOpen] = useState(false);
  // Kind and id are read separately as plain values, which compare equal between store changes
  // even if `currentPanel` returns a new object.
  const panelKind = useStore((state) => currentPanel(state)?.kind ?? null);
  const panelId = useStore((state) => currentPanel(state)?.id ?? null);
  const mainView = useStore(openMainViewId);
  // The order matters: an awaited agent comes before an open main view, and that before the active
  // channel. While an agent is awaited, a change of channel therefore does not change the place.
  // The value steers the focus on arrival and also resets the main area's error boundary.
  const place = useStore((state) => state.awaitedAgentId ?? openMainViewId(state) ?? state.activeChannelId);
  // The column gives way to a side panel: while `panelKind` is set it is not rendered, and it
  // returns after the panel closes if `agentCol` is still set.
  const agentCol = useStore((state) => state.agentCol);
  // True while a run panel is open and an activity entry lies anywhere in the back stack, not just
  // on top. The layout then leaves out the panel's resizer and marks the shell with
  // `data-panel-col`.
  const fromActivity = useStore(
    (state) => state.runPanelId !== null && state.panelBack.some((entry) => entry.kind === 'activity'),
  );
  // Settings that are on their way out are still rendered but no longer count here, so the
  // workspace can be used again before they are gone.
  const inSettings = settings !== null && !settings.leaving;
  // The preview panel sits inside the shell, so making the whole shell inert would disable the
  // preview too. In this case the shell stays active and `useInertBehindSettings` is told to take
  // over.
  const besidePreview = inSettings && panelKind === 'preview';
  useInertBehindSettings(besidePreview);
  usePanelEscape(inSettings);
  useNavHistory();
  useFailedSends();
  useSessionEndNotice();
  // The function itself is the effect, so whatever it returns becomes the cleanup on unmount; the
  // same holds for the result of `onOpenAgentEditor` below.
  useEffect(trackPanelClicks, []);
  useEffect(() => onOpenAgentEditor(openEditor), []);
  useFocusOnArrival(place);
  // The panel and the column count as one here, so going from one straight to the other keeps the
  // value true.
  useReturnFromPanel(panelKind !== null || agentCol !== null);
  useFocusInPanel(panelId);

  // These callbacks keep their identity between renders, so children and hooks that compare them
  // see no change when the workspace renders again.
  const openChannelDialog = useCallback(() => setNewChannel(true), []);
  // Calls `openSettings` without arguments; passed directly as a click handler, it would receive
  // the event as its first argument.
  const openSettingsView = useCallback(() => openSettings(), [openSettings]);
  const openPalette = useCallback(() => setPaletteOpen(true), []);
  const closePalette = useCallback(() => setPaletteOpen(false), []);
  useShellKeys(openSettingsView);
  return (
    <RunTraceProvider>
      <ErrorBoundary fallback={() => null}>
        <IslandSync />
      </ErrorBoundary>
      <div className="shell-frame">
        <div
          className="shell"
          // Keeps Tab and screen readers away while the settings cover the workspace.
          inert={inSettings && !besidePreview}
          data-panel={panelKind ?? undefined}
          data-col={agentCol && !panelKind ? 'on' : undefined}
          data-panel-col={fromActivity ? '' : undefined}
        >
          <div className="titlebar-drag" />
          <ErrorBoundary
            fallback={(error, retry) => <AreaCrash className="sidebar" error={error} onRetry={retry} />}
          >
            <Sidebar
              notice={<UpdateBanner />}
              onNewAgent={newAgent}
              onNewChannel={openChannelDialog}
              onSettings={openSettingsView}
              onPalette={openPalette}
            />
          </ErrorBoundary>
          <SidebarResizer panel={panelKind} />
          <AreaErrorBoundary className="area-boundary--main" resetKey={place}>
            <MainArea />
          </AreaErrorBoundary>
          {panelKind && !fromActivity && <PanelResizer panel={panelKind} />}
          {agentCol && !panelKind && (
            <AreaErrorBoundary className="ap-col" resetKey={`${agentCol.kind}-${agentCol.n}`}>
              <AgentColumn />
            </AreaErrorBoundary>
          )}
          {panelKind && panelId && (
            <AreaErrorBoundary className="panel" resetKey={`${panelKind}-${panelId}`}>
              <SidePanel kind={panelKind} id={panelId} />
            </AreaErrorBoundary>
          )}
        </div>
        <ViewAnnouncement id={mainView} element=".ar-view" />
        <ViewAnnouncement id={panelId} element=".panel > section" />
        {newChannel && <NewChannelDialog onClose={() => setNewChannel(false)} />}
        {paletteOpen && (
          <ErrorBoundary
            fallback={(error, retry) => (
              <Dialog title={translate('nav.search')} onClose={closePalette}>
                <AreaCrash error={error} onRetry={retry} />
              </Dialog>
            )}
          >
            <SearchPalette
              onClose={closePalette}
              onNewChannel={openChannelDialog}
              onNewAgent={newAgent}
              onSettings={openSettingsView}
            />
          </ErrorBoundary>
        )}
        {settings && (
          <SettingsView
            key={settings.n}
            section={settings.section}
            leaving={settings.leaving}
            history={<NavHistoryButtons />}
            onClose={closeSettings}
          />
        )}
      </div>
      <InvitationDialog onJoined={enterOrg} />
      <ErrorBoundary fallback={() => null}>
        <TemplateHosts />
      </ErrorBoundary>
      <SetupFlows />
      <ErrorBoundary fallback={() => null}>
        <McpAgentsHost />
      </ErrorBoundary>
      <LegalConsentGate />
      <PrivacyFeedbackHost />
      <ProductTour />
      <ErrorBoundary fallback={() => null}>
        <ScreenHost />
      </ErrorBoundary>
      <CallHost />
      <LongApprovalHost />
      <TruncationTooltip />
    </RunTraceProvider>
  );
}
