/*
 * Lists the agents and offers to edit, switch or delete each of them. Every row runs its own
 * switch through `useAgentToggle` and may ask for confirmation, while the list holds the one agent
 * whose delete dialog is open. Editing and creating lead out of the settings, so both go through
 * `leaveSettings`.
 */
import { Button } from 'bolm-ui/button';
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { Tooltip } from 'bolm-ui/tooltip';
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { agentStateLabel, translate } from '@/lib/texts/translate';
import { useAgentToggle } from '@/runs/use-agent-toggle';
import { withoutGuide } from '@/store/agents/agents';
import { openAgentPage, openNewAgent } from '@/store/panels';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { AgentNameBadge } from '@/ui/agent-name-badge';
import { uiLocale } from '@/ui/dates';
import { DeactivateAgentDialog } from '@/ui/deactivate-agent-dialog';
import { DeleteAgentDialog } from '@/ui/delete-agent-dialog';
import { leaveSettings } from '@/ui/leave-settings';
import {
  SettingsAddRow,
  SettingsCard,
  SettingsEmpty,
  SettingsLine,
  SettingsPageHead,
  SettingsRowMenu,
} from '@/ui/settings-rows';
import './agents-texts';
import './agents-list.css';

/**
 * The navigation is handed over as a callback, so `leaveSettings` controls when it runs.
 */
const editAgent = (agentId: string) => leaveSettings(() => openAgentPage(agentId, 'overview'));
const newAgent = () => leaveSettings(() => openNewAgent());

export function SettingsAgentsList() {
  const all = useStore((state) => state.agents);
  // Holds the agent itself, not its id, so the open dialog keeps its data even if the agent drops
  // out of the list.
  const [deleting, setDeleting] = useState<Agent | null>(null);
  // Active agents come first: for an active `a` and an inactive `b` the difference is 0 - 1 = -1.
  // Equal states give 0, and `||` moves on to the names, compared by the rules of the UI's
  // language. `sort` reorders the array it is called on, so `withoutGuide` must not hand back the
  // store's own list.
  const agents = withoutGuide(all).sort(
    (a, b) => Number(b.is_active) - Number(a.is_active) || a.name.localeCompare(b.name, uiLocale()),
  );
  return (
    <>
      <SettingsPageHead
        title={translate('settings.agents')}
        count={agents.length}
        sub={translate('agents.intro')}
      />
      <SettingsCard>
        {agents.length === 0 && (
          <SettingsEmpty action={translate('nav.newAgent')} onAction={newAgent}>
            {translate('state.agentsHint')}
          </SettingsEmpty>
        )}
        {agents.map((agent) => (
          <SettingsAgentRow key={agent.id} agent={agent} onDelete={() => setDeleting(agent)} />
        ))}
        {agents.length > 0 && <SettingsAddRow onClick={newAgent}>{translate('nav.newAgent')}</SettingsAddRow>}
      </SettingsCard>
      {deleting && (
        <DeleteAgentDialog
          agent={deleting}
          onClose={() => setDeleting(null)}
          onDeleted={() => setDeleting(null)}
        />
      )}
    </>
  );
}

/**
 * `active` already has the requested value while a request runs, so the row changes at once and
 * changes back if the request fails.
 */
function SettingsAgentRow({ agent, onDelete }: { agent: Agent; onDelete: () => void }) {
  const { active, busy, err, ask, setAsk, working, toggle, title, hint } = useAgentToggle(agent);
  const { id, name, job } = agent;
  // A switched-off agent is shown as sleeping, whatever its last reported state was.
  const state = active ? agent.status.state : 'sleeping';
  const sub = active ? (
    <>
      <span className="agent-state" data-state={state}>
        {agentStateLabel(state)}
      </span>
      {job && ` · ${job}`}
    </>
  ) : (
    job
  );
  // Switching off a working agent opens the confirmation dialog first, an idle one is switched off
  // directly, and switching on needs no confirmation. Both menu items are disabled while a request
  // runs. An error replaces the subtitle, and the next attempt clears it.
  return (
    <>
      <SettingsLine
        off={!active}
        lead={<AgentAvatar agentId={id} size={32} state={state} still={!active} />}
        title={
          <span className="agent-row-name">
            <AgentNameBadge agent={agent} />
            {!active && (
              <Tooltip label={hint}>
                {/* biome-ignore lint/a11y/noNoninteractiveTabindex: keyboard focus opens the tooltip */}
                <span tabIndex={0} className="agent-off">
                  {title}
                </span>
              </Tooltip>
            )}
          </span>
        }
        sub={
          err ? (
            <span className="agent-toggle-error" role="alert">
              {err}
            </span>
          ) : (
            sub
          )
        }
        end={
          <>
            <Button size="sm" variant="ghost" aria-description={name} onClick={() => editAgent(id)}>
              {translate('profile.edit')}
            </Button>
            <SettingsRowMenu label={translate('agents.more', { name })}>
              {active ? (
                <MenuItem
                  icon="pause"
                  disabled={busy}
                  onSelect={() => (working ? setAsk(true) : toggle(false))}
                >
                  {translate('agents.deactivate')}
                </MenuItem>
              ) : (
                <MenuItem icon="play" disabled={busy} onSelect={() => toggle(true)}>
                  {translate('agents.activate')}
                </MenuItem>
              )}
              <MenuSeparator />
              <MenuItem icon="trash" tone="danger" onSelect={onDelete}>
                {translate('agentDel.button')}
              </MenuItem>
            </SettingsRowMenu>
          </>
        }
      />
      {ask && (
        <DeactivateAgentDialog name={name} onClose={() => setAsk(false)} onConfirm={() => toggle(false)} />
      )}
    </>
  );
}
