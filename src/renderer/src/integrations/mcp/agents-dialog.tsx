/*
 * Shows the dialog that assigns an MCP server to agents and blocks tools for them. useAgentsDialog
 * holds the loaded record, the selection, the blocks and the saving; the components here draw that
 * state and report clicks back to it. The listed server fills the title and description until the
 * loaded one replaces it. The body then moves from a skeleton or a load error to the choices, or
 * to a notice if there are no agents.
 */
import { Button } from 'bolm-ui/button';
import { Checkbox } from 'bolm-ui/checkbox';
import { ConsentButton } from 'bolm-ui/consent-button';
import { Dialog } from 'bolm-ui/dialog';
import { Disclosure } from 'bolm-ui/disclosure';
import { Icon } from 'bolm-ui/icon';
import { Notice } from 'bolm-ui/notice';
import { RuntimeLogo } from 'bolm-ui/runtime';
import { runtimeName } from 'bolm-ui/runtime-names';
import type { McpAgentChoice, McpServer } from '@/lib/records/mcp-servers';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import type { McpAssign } from '@/store/types';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ModuleIcon } from '@/ui/module-icon';
import { SectionError } from '@/ui/section-states';
import { SectionSkeleton } from '@/ui/skeletons';
import { toolsCountText } from './status';
import { type AgentsDialog, useAgentsDialog } from './use-agents-dialog';
import './agents-dialog-texts';
import '../texts';
import './agents-dialog.css';

interface AgentChoiceProps {
  agent: McpAgentChoice;
  on: boolean;
  onToggle: () => void;
}

/**
 * Keeps no state: the tick follows `on`, and a click only calls onToggle. An inactive agent can
 * still be chosen and is merely labelled as switched off.
 */
const AgentChoice = ({ agent: { id, name, runtime, is_active }, on, onToggle }: AgentChoiceProps) => (
  // biome-ignore lint/a11y/useSemanticElements: a native checkbox can't contain the agent's picture and texts
  <button type="button" role="checkbox" aria-checked={on} className="mcpa-agent" onClick={onToggle}>
    <span className="bw-check-box" data-state={on ? 'checked' : 'unchecked'}>
      {on && <Icon name="check" size={12} />}
    </span>
    <AgentAvatar agentId={id} size={28} still />
    <span>
      {name}
      <small>
        <RuntimeLogo id={runtime} size={14} /> {runtimeName(runtime)}
        {!is_active && ` · ${translate('agents.activeOff')}`}
      </small>
    </span>
  </button>
);

/**
 * Lists the server's tools with a checkbox each. A tick blocks the tool, and the ticks apply to
 * the selected agents together, not to one agent.
 */
function Tools({ dialog, tools }: { dialog: AgentsDialog; tools: NonNullable<McpServer['tools']> }) {
  const { blocked, use, toolsChanged, block } = dialog;
  // A null list in the loaded record means that the agents have different blocks. The test is
  // strict, so a record that hasn't loaded doesn't count as mixed. After the first change the
  // person's own list applies, and the usual hint returns.
  const isMixed = use?.blocked_tools === null && !toolsChanged;
  // With 2 of 12 tools blocked this reads '2 blocked'; with an empty set the size is 0 and it
  // reads 'All 12 allowed'.
  const count = blocked.size
    ? translate('mods.toolsBlocked', { n: blocked.size })
    : translate('mods.toolsAll', { n: tools.length });
  // The title serves as the label, with the name as fallback. The name is repeated below only if
  // the title differs from it, so that it doesn't appear twice.
  return (
    <Disclosure label={translate('mcpAgents.tools')} end={<small className="mcpa-count">{count}</small>}>
      <p className="mcpa-hint">{translate(isMixed ? 'mcpAgents.toolsMixed' : 'mcpAgents.toolsHint')}</p>
      {tools.map(({ name, title, description }) => (
        <div key={name} className="mcpa-tool" data-blocked={blocked.has(name) || undefined}>
          <Checkbox
            checked={blocked.has(name)}
            onChange={() => block(name)}
            sub={
              <>
                {title && title !== name && <code>{name}</code>}
                {title && title !== name && description && ' · '}
                {description}
              </>
            }
          >
            {title || name}
          </Checkbox>
          {blocked.has(name) && <Icon name="lock" size={14} />}
        </div>
      ))}
    </Disclosure>
  );
}

/**
 * Needs at least one agent, which the dialog checks before rendering it. With an empty list both
 * buttons would be disabled and the group would be blank.
 */
function Choices({ dialog, server }: { dialog: AgentsDialog; server: McpServer }) {
  const { agents, chosen, choose, chooseAll, error } = dialog;
  // The hint about own agents makes sense only in an organization, where other members may have
  // agents too.
  const inOrg = useStore((state) => state.contextOrgId !== null);
  // A server without a tool list gets an empty one, which hides the tools section. The hint about
  // fresh sessions depends on the runtimes of the listed agents, not on which of them are ticked.
  const { tools = [] } = server;
  return (
    <>
      <div className="mcpa-head">
        <b>{translate('mcpAgents.agents')}</b>
        <span> · {translate('mcpAgents.picked', { n: chosen.size, total: agents.length })}</span>
        <Button
          size="sm"
          variant="ghost"
          disabled={chosen.size === agents.length}
          onClick={() => chooseAll(true)}
        >
          {translate('mcpAgents.all')}
        </Button>
        <Button size="sm" variant="ghost" disabled={chosen.size === 0} onClick={() => chooseAll(false)}>
          {translate('mcpAgents.none')}
        </Button>
      </div>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would have a border */}
      <div role="group" aria-label={translate('mcpAgents.agents')} className="mcpa-agents">
        {agents.map((agent) => (
          <AgentChoice
            key={agent.id}
            agent={agent}
            on={chosen.has(agent.id)}
            onToggle={() => choose(agent.id)}
          />
        ))}
      </div>
      {inOrg && <p className="mcpa-hint">{translate('mcpAgents.onlyOwn')}</p>}
      {tools.length > 0 && <Tools dialog={dialog} tools={tools} />}
      {agents.some(({ runtime }) => runtime === 'claude_code' || runtime === 'codex') && (
        <p className="mcpa-hint">{translate('mcpAgents.fresh')}</p>
      )}
      {error && (
        <Notice tone="error" icon="alert" role="alert">
          {error}
        </Notice>
      )}
    </>
  );
}

interface McpAgentsDialogProps {
  request: McpAssign;
  /** The record from the list, which is shown until the latest one is loaded. */
  server: McpServer;
  /**
   * Also passed to useAgentsDialog, so the hook can close the dialog as well as the buttons.
   */
  onClose: () => void;
}

/** The dialog in which the person chooses the agents that may use a server, and blocks single tools for all of them. */
export function McpAgentsDialog({ request, server: listed, onClose }: McpAgentsDialogProps) {
  const dialog = useAgentsDialog(request, onClose);
  const { use, loadError, agents, busy, canSave } = dialog;
  // Prefers the loaded record, since the listed one may be older.
  const server = use?.server ?? listed;
  const { name } = server;
  const isAfter = request.mode === 'afterConnect';
  // Requires a loaded record, so that the notice and the single closing button don't flash up
  // while the agents are still loading.
  const isEmpty = use !== null && agents.length === 0;
  // An unknown count is treated as 0. The phrase is used only in the description shown right after
  // connecting.
  const tools = toolsCountText(server.tools_count ?? 0);
  // While a save is running, `busy ||` swallows attempts to close the dialog and the cancel button
  // is disabled, so the person sees how the save ends. The skeleton shows only without both a
  // record and an error, so it never appears beside the retry.
  return (
    <Dialog
      title={
        <span className="mcpa-title">
          <ModuleIcon name={server.module_name} icon={server.icon} size={22} box={36} />
          {translate('mcpAgents.title', { name })}
        </span>
      }
      description={
        isAfter ? translate('mcpAgents.introAfter', { name, tools }) : translate('mcpAgents.intro', { name })
      }
      onClose={() => busy || onClose()}
      quietFocus
      footer={
        isEmpty ? (
          <Button variant="primary" onClick={onClose}>
            {translate('done')}
          </Button>
        ) : (
          <>
            <Button variant="ghost" disabled={busy} onClick={onClose}>
              {translate(isAfter ? 'mcpAgents.later' : 'cancel')}
            </Button>
            <ConsentButton variant="primary" loading={busy} disabled={!canSave} onClick={dialog.save}>
              {translate('mcpAgents.apply')}
            </ConsentButton>
          </>
        )
      }
    >
      <div className="mcpa-body">
        {loadError && (
          <SectionError error={loadError} title={translate('mcpAgents.loadFailed')} onRetry={dialog.reload} />
        )}
        {!use && !loadError && <SectionSkeleton />}
        {isEmpty && <Notice tone="info">{translate('mcpAgents.noAgents', { name })}</Notice>}
        {agents.length > 0 && <Choices dialog={dialog} server={server} />}
      </div>
    </Dialog>
  );
}
