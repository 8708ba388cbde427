/*
 * Shows one MCP server in the side panel and runs the actions on it. The panel looks the server up
 * in the store by its ID, so saved changes arrive through the store and a server that is gone
 * leaves only a short line. The status of the server decides the main button, the menu entries and
 * the crumb. Checking, removing and changing the approval mode all report to one shared error
 * notice, while signing in and editing are left to the caller's setup.
 */
import { Button } from 'bolm-ui/button';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { Notice } from 'bolm-ui/notice';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { McpServer } from '@/lib/records/mcp-servers';
import { currentLang, translate } from '@/lib/texts/translate';
import { docsPageUrl } from '@/lib/web-links';
import { useLocalMcpState } from '@/modules/use-local-mcp';
import { openUrlExternally } from '@/rich-text/links';
import { openMcpAssign, removeMcpServer } from '@/store/agents/mcp-servers';
import { closeAreaPanel } from '@/store/panels';
import { getApi, getState, useStore } from '@/store/state';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { AreaEmptyLine, AreaSectionHead } from '@/ui/area/area-lines';
import { AreaDetailPanel } from '@/ui/area/area-panel';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { useDialogError } from '@/ui/use-dialog-error';
import { ApprovalControl, useApproval } from './approval-control';
import { McpServerFacts, McpServerHero, McpServerNotices, McpToolRow } from './mcp-server-facts';
import { recheckMcpServer } from './recheck';
import { mcpNextStepLabel, mcpServerStatus } from './status';
import './texts';
import './mcp.css';

const close = () => closeAreaPanel('modules');

interface LoadedPanelProps {
  server: McpServer;
  /** Edits a local server, or signs in to an online one again. */
  onSetup: (server: McpServer) => void;
}

function LoadedPanel({ server, onSetup }: LoadedPanelProps) {
  const { id, name, tools = [], agents = [] } = server;
  const local = useLocalMcpState();
  // Shared by the menu entry and the buttons, so a check started from one of them also shows in
  // the others.
  const [refreshing, setRefreshing] = useState(false);
  const [confirming, setConfirming] = useState(false);
  // Takes both kinds of error used here: the text from a check or an approval change, and the
  // caught failure of a removal.
  const [error, setError] = useDialogError(name);
  // The control and the tool rows below both use this mode, so the rows show a new choice while it
  // is still being saved.
  const approval = useApproval(server, setError);
  const status = mcpServerStatus(server, local);
  const { place, missing, step } = status;

  const refresh = async () => {
    setRefreshing(true);
    // `recheckMcpServer` never rejects, so `refreshing` is reset without a finally block.
    setError(await recheckMcpServer(server, local));
    setRefreshing(false);
  };
  const remove = async () => {
    try {
      // The server leaves the store only after the backend has deleted it. If that fails, the
      // panel stays open with the server and the error.
      await getApi()!.deleteMcpServer(id);
      // The panel may show another server by now.
      if (getState().areaPanel === `modules:mcp:${id}`) close();
      // Comes after closing, because `McpServerPanel` shows its line for a missing server as soon
      // as the ID is no longer in the store.
      removeMcpServer(id);
      showToast({ title: translate('arm.removed', { name }) });
    } catch (failure) {
      setError(failure);
    }
    // Runs after a failure too, so that the dialog doesn't cover the error notice in the panel.
    setConfirming(false);
  };
  const setup = () => onSetup(server);
  const pickAgents = () => openMcpAssign(id, 'manage');

  // Online servers can be refreshed, and local ones only if they run on this computer and aren't
  // missing there.
  const canRefresh = place === 'remote' || (place === 'here' && !missing);
  const refreshLabel = translate(place === 'here' ? 'mcp.local.refresh' : 'mcp.refresh');
  // Without a pending step the main button opens the choice of agents, just as its label falls
  // back to 'agents' below. Steps other than 'recheck' and 'agents' go to the setup. Keep this
  // line and the label in agreement.
  const mainStep = step === 'recheck' ? refresh : step === 'agents' || !step ? pickAgents : setup;
  // Holds only the places with a crumb of their own. 'offline' and 'elsewhere' aren't in it and
  // share the fallback below.
  const crumbs = { remote: 'arm.place.remote', here: 'arm.secHere' } as const;
  // The cast is needed because TypeScript doesn't narrow `place` through the `in` check.
  const crumb = place in crumbs ? crumbs[place as keyof typeof crumbs] : 'arm.secElsewhere';

  return (
    <AreaDetailPanel
      label={name}
      crumb={translate(crumb)}
      onClose={close}
      actions={
        <Menu
          align="end"
          trigger={<AreaIconButton icon="more" label={translate('mcp.more', { name })} tipSide="bottom" />}
        >
          {place === 'here' && (
            <MenuItem icon="edit" onSelect={setup}>
              {translate(missing ? 'mcp.local.setup' : 'mcp.local.edit')}
            </MenuItem>
          )}
          {place === 'remote' && !status.needs && (
            <MenuItem icon="link" onSelect={setup}>
              {translate('mcp.reconnect')}
            </MenuItem>
          )}
          {step !== 'agents' && (
            <MenuItem icon="users" onSelect={pickAgents}>
              {translate('mcp.pickAgents')}
            </MenuItem>
          )}
          {canRefresh && (
            <MenuItem icon="refresh" disabled={refreshing} onSelect={() => void refresh()}>
              {refreshLabel}
            </MenuItem>
          )}
          {server.location === 'local' && (
            <MenuItem
              icon="book"
              onSelect={() => openUrlExternally(docsPageUrl('mcp', currentLang(), '#local-servers'))}
            >
              {translate('mcp.local.docs')}
            </MenuItem>
          )}
          <MenuSeparator />
          <MenuItem icon="trash" tone="danger" onSelect={() => setConfirming(true)}>
            {translate('mcp.removeShort')} …
          </MenuItem>
        </Menu>
      }
      foot={
        <div className="arm-panel-foot">
          {canRefresh && step !== 'recheck' && (
            <Button variant="ghost" loading={refreshing} onClick={() => void refresh()}>
              {refreshLabel}
            </Button>
          )}
          <Button
            variant={step ? 'primary' : 'secondary'}
            loading={step === 'recheck' && refreshing}
            onClick={() => void mainStep()}
          >
            {mcpNextStepLabel(step ?? 'agents')}
          </Button>
        </div>
      }
    >
      <div className="arm-detail">
        <McpServerHero server={server} status={status} />
        {server.description && <p>{server.description}</p>}
        {error && (
          <Notice tone="error" icon="alert" role="alert">
            {error}
          </Notice>
        )}
        <McpServerNotices server={server} status={status} local={local} />
        <McpServerFacts server={server} status={status} local={local} />
        <ApprovalControl
          server={server}
          mode={approval.mode}
          onChange={(mode) => void approval.change(mode)}
        />
        {tools.length > 0 && (
          <div>
            <AreaSectionHead n={server.tools_count}>{translate('arm.fact.tools')}</AreaSectionHead>
            <ul className="mcp-tools">
              {tools.map((tool) => (
                <McpToolRow key={tool.name} tool={tool} mode={approval.mode} />
              ))}
            </ul>
          </div>
        )}
      </div>
      {confirming && (
        <ConfirmDialog
          mark="trash"
          title={translate('arm.removeTitle', { name })}
          confirm={translate('mcp.removeShort')}
          onConfirm={remove}
          onClose={() => setConfirming(false)}
        >
          {agents.length
            ? translate('mcp.removeTextUsed', { n: agents.length })
            : translate('mcp.removeText')}
        </ConfirmDialog>
      )}
    </AreaDetailPanel>
  );
}

/** The side panel for one of the person's MCP servers. */
export function McpServerPanel({ id, onSetup }: { id: string; onSetup: LoadedPanelProps['onSetup'] }) {
  // Finds nothing while the list isn't loaded, after the server is removed, or when the current
  // list doesn't contain it.
  const server = useStore((state) => state.mcpServers?.find((each) => each.id === id));
  // A component of its own, because its hooks need a server and hooks can't be called after an
  // early return.
  if (server) return <LoadedPanel server={server} onSetup={onSetup} />;
  return (
    <AreaDetailPanel label={translate('mcp.details')} crumb={translate('arm.tabMcp')} onClose={close}>
      <AreaEmptyLine>{translate('ac.mods.gone')}</AreaEmptyLine>
    </AreaDetailPanel>
  );
}
