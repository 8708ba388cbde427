/*
 * Lists the MCP servers in sections for this computer, other devices and online servers, with the
 * switch for local access above them. The servers come from the store and are loaded for the
 * current organisation; the search filters them, and each one gets a status that decides its
 * section and its next step. A step chosen in a row comes back here, where it opens the choice of
 * agents, checks the server again or hands over to the setup. Errors from loading and from
 * checking are kept apart, because only a loading error offers another try.
 */
import { Icon } from 'bolm-ui/icon';
import { type ReactNode, useRef, useState } from 'react';
import type { ApiError } from '@/lib/api/api-error';
import type { McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { useLocalMcpState } from '@/modules/use-local-mcp';
import { loadMcpServers, openMcpAssign } from '@/store/agents/mcp-servers';
import { getState, useStore } from '@/store/state';
import { AreaEmptyLine, AreaSectionHead } from '@/ui/area/area-lines';
import { AreaRow } from '@/ui/area/area-row';
import { AreaErrorBar } from '@/ui/area/area-states';
import { errorText } from '@/ui/errors';
import { useRowFocus } from '@/ui/row-focus';
import { useLoad } from '@/ui/use-load';
import { ModulesAreaSkeleton } from '../modules-area-skeleton';
import { isLocalMcpAvailable, LocalSwitch } from './local-switch';
import { McpServerRow } from './mcp-server-row';
import { recheckMcpServer } from './recheck';
import { type McpStep, mcpServerStatus } from './status';
import './texts';
import './mcp.css';

interface McpServerListProps {
  search: string;
  /** Adds a server, or sets the given one up again. */
  onSetup: (server?: McpServer) => void;
}

interface SectionProps {
  title: string;
  rows: ReactNode[];
  query: string;
  onAdd: () => void;
}

/**
 * An empty section depends on the search: with a query it says that nothing was found, and without
 * one it offers a row for adding a server.
 */
function Section({ title, rows, query, onAdd }: SectionProps) {
  return (
    <>
      <AreaSectionHead n={rows.length}>{title}</AreaSectionHead>
      {rows}
      {rows.length === 0 && query && <AreaEmptyLine>{translate('arm.noHitMcp', { q: query })}</AreaEmptyLine>}
      {rows.length === 0 && !query && (
        <AreaRow
          tight
          lead={
            <span className="mcp-mark">
              <Icon name="plus" size={16} />
            </span>
          }
          title={translate('arm.addServer')}
          onOpen={onAdd}
        />
      )}
    </>
  );
}

/**
 * Joins the fields into one text and ignores case. An empty query matches every server, because
 * every string includes ''.
 */
const matches = ({ name, url, device }: McpServer, query: string) =>
  `${name} ${url ?? ''} ${device?.name ?? ''}`.toLowerCase().includes(query.toLowerCase());

/** Lists the person's own MCP servers, grouped by where they run. */
export function McpServerList({ search, onSetup }: McpServerListProps) {
  const servers = useStore((state) => state.mcpServers);
  const local = useLocalMcpState();
  const [busy, setBusy] = useState<string | null>(null);
  const [problem, setProblem] = useState('');
  const [loadError, setLoadError] = useState<ApiError | undefined>();
  const context = useStore((state) => state.contextOrgId);
  const { load } = useLoad(context, async (isLatest) => {
    // Drops the message of an earlier check, which may concern a server of the previous
    // organisation.
    setProblem('');
    const failure = await loadMcpServers();
    // A slower load for the previous organisation must not overwrite the result of the current
    // one.
    if (isLatest()) setLoadError(failure);
  });
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list);

  const query = search.trim();
  // The list is missing until it has loaded; the skeleton below stands in for it meanwhile.
  const found = (servers ?? [])
    .filter((server) => matches(server, query))
    .map((server) => ({ server, status: mcpServerStatus(server, local) }));

  const recheck = async (server: McpServer) => {
    setBusy(server.id);
    // Needs no try block, because `recheckMcpServer` resolves to a text even on failure. An empty
    // text also clears an older message.
    const failure = await recheckMcpServer(server, local);
    // By now, the person may have switched to another organisation, or may be checking another server.
    if (getState().mcpServers?.some(({ id }) => id === server.id)) setProblem(failure);
    // Clears the mark only if it still belongs to this server. If B is checked while A is still
    // running, the end of A leaves B busy.
    setBusy((now) => (now === server.id ? null : now));
  };
  const take = (server: McpServer, step: McpStep) => {
    if (step === 'agents') openMcpAssign(server.id, 'manage');
    else if (step === 'recheck') void recheck(server);
    else onSetup(server);
  };
  // Builds the rows for the given places, in the order of the store's list.
  const rowsAt = (...places: string[]) =>
    found
      .filter(({ status }) => places.includes(status.place))
      .map(({ server, status }) => (
        <McpServerRow
          key={server.id}
          server={server}
          status={status}
          local={local}
          busy={busy === server.id}
          onStep={(step) => take(server, step)}
        />
      ));

  // Built beforehand because this section is left out when it has no rows, while the other two
  // stay to offer the row for adding a server.
  const elsewhere = rowsAt('elsewhere', 'offline');
  // Calls `onSetup` without an argument, since a server passed here would be set up again instead
  // of a new one being added.
  const section = { query, onAdd: () => onSetup() };
  return (
    <>
      {problem && (
        <AreaErrorBar action={translate('ar.close')} onAction={() => setProblem('')}>
          {problem}
        </AreaErrorBar>
      )}
      {loadError && <AreaErrorBar onAction={() => void load()}>{errorText(loadError)}</AreaErrorBar>}
      <LocalSwitch local={local} />
      {!servers && <ModulesAreaSkeleton />}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: moves the focus among its rows */}
      <div ref={list} onKeyDown={moveFocus}>
        {servers && isLocalMcpAvailable(local) && (
          <Section {...section} title={translate('arm.secHere')} rows={rowsAt('here')} />
        )}
        {elsewhere.length > 0 && (
          <Section {...section} title={translate('arm.secElsewhere')} rows={elsewhere} />
        )}
        {servers && <Section {...section} title={translate('arm.secRemote')} rows={rowsAt('remote')} />}
      </div>
    </>
  );
}
