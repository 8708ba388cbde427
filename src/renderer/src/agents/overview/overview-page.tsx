/*
 * Builds the overview of an agent from the hero down to the delete button, and hands the guide
 * agent to a page of its own. Several rows take their value from the agent record first, then from
 * the column's `detail`, and last from a default text. The entries of the menu and the button at
 * the bottom share one `deleting` flag, which mounts the delete dialog.
 */
import { agentLookOf } from 'bolm-ui/critter/look';
import { Icon } from 'bolm-ui/icon';
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { runtimeName } from 'bolm-ui/runtime-names';
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { mailboxFields } from '@/rules/mailboxes';
import { useTimeText } from '@/runs/clock';
import { isGuideAgent, toggleAgentActive } from '@/store/agents/agents';
import { useStore } from '@/store/state';
import { formatRelative } from '@/ui/dates';
import { DeleteAgentDialog } from '@/ui/delete-agent-dialog';
import { PaneGroup, PaneSection } from '@/ui/pane-rows';
import { isExternalRuntime } from '@/ui/runtime-ack/runtime-ack';
import { stopAgent } from '@/ui/stop-agent';
import { toastFailure } from '@/ui/use-request';
import { useCol } from '../column/column-context';
import { KIND_NAMES } from '../look/kind-names';
import { voiceLabel } from '../voice/voice-label';
import { AgentActiveToggle } from './active-toggle';
import { GuideOverviewPage } from './guide-overview-page';
import { KeysRow, ModulesRow, SchedulesRow } from './loaded-rows';
import { AgentNowCard } from './now-card';
import { OverviewActions } from './overview-actions';
import { Hero, OverviewSheet } from './overview-head';
import { PageRow } from './page-row';
import { useAgentChat } from './use-agent-chat';
import { useAgentRunState } from './use-agent-run-state';
import './texts';

/**
 * The note needs both an external runtime and a true `workshop`; undefined counts as off. In
 * English, an external runtime called X then reads "X · Workshop on", and any other case gives
 * just "X".
 */
function runtimeValue(runtime: Agent['runtime'], workshop: boolean | undefined): string {
  const name = runtimeName(runtime);
  return isExternalRuntime(runtime) && workshop ? `${name} · ${translate('profile.workshopOn')}` : name;
}

/**
 * The entries follow the agent's present state: stopping needs a busy agent and a known run, and
 * calling needs a non-null `call`. Deletion is left to the caller, which owns the dialog.
 */
function MoreActions({ agent, onDelete }: { agent: Agent; onDelete: () => void }) {
  // `busy` is false for an inactive agent, so a paused agent gets no stop entry even if a run
  // trace is still there.
  const { run, busy } = useAgentRunState(agent);
  const { call } = useAgentChat(agent);
  // Icon, label and requested value all derive from `active`, so they agree: an active agent shows
  // "Pause" and the click requests false.
  const { id, name, is_active: active } = agent;
  return (
    <>
      {busy && run && (
        <MenuItem icon="stop" onSelect={() => void stopAgent(id)}>
          {translate('ac.stopRun')}
        </MenuItem>
      )}
      {call && (
        <MenuItem icon="phone" onSelect={call}>
          {translate('ac.call')}
        </MenuItem>
      )}
      <MenuItem
        icon={active ? 'pause' : 'play'}
        onSelect={() =>
          void toggleAgentActive(id, !active).catch((failure) => toastFailure('agents.toggleFailed', failure))
        }
      >
        {translate(active ? 'ac.pause' : 'ac.resume')}
      </MenuItem>
      <MenuSeparator />
      <MenuItem icon="trash" tone="danger" onSelect={onDelete}>
        {translate('ac.deleteMenu', { name })}
      </MenuItem>
    </>
  );
}

function AgentOverviewPage({ agent }: { agent: Agent }) {
  // `detail` can be missing, so each use of it below is optional and has a further fallback. With
  // no `os_access` in either source, for example, the access row uses 'off' and shows "Use Mac:
  // off".
  const { detail } = useCol();
  const chat = useAgentChat(agent);
  // Held here, outside the menu, so that the dialog's lifetime isn't tied to that of the menu's
  // entries.
  const [deleting, setDeleting] = useState(false);
  // The first item is taken as the latest run, so the list has to be ordered newest first. Without
  // loaded activity or items the result is undefined.
  const lastRun = useStore(({ activity }) => activity[agent.id]?.items[0]?.started_at);
  const active = useTimeText(() => formatRelative(lastRun));
  const { name } = agent;
  // An empty list joins to an empty string in the mail row, where `||` then picks the text for no
  // mailbox.
  const mailboxes = mailboxFields(agent).mailboxes.map((mailbox) => mailbox.address);
  // `??` moves on to `detail` for null and undefined only. The job row uses `||` instead, so an
  // empty job also falls through, and at last shows the text for none.
  const voice = agent.voice ?? detail?.voice;

  return (
    <OverviewSheet agent={agent}>
      <Hero agent={agent} name={name} sub={`@${agent.slug}`} size={68} look="centred" />
      <OverviewActions name={name} onWrite={chat.write}>
        <MoreActions agent={agent} onDelete={() => setDeleting(true)} />
      </OverviewActions>
      <AgentNowCard agent={agent} />
      <AgentActiveToggle agent={agent} />

      <PaneSection title={translate('ac.group.work')}>
        <PaneGroup>
          <PageRow
            page="job"
            icon="fileText"
            value={agent.job || detail?.job || translate('ac.none')}
            tour="agent-job"
          />
          <PageRow
            page="ai"
            icon="sparkle"
            value={runtimeValue(
              agent.runtime ?? detail?.runtime,
              agent.environment_access ?? detail?.environment_access,
            )}
          />
          <ModulesRow agentId={agent.id} />
          <SchedulesRow />
        </PaneGroup>
      </PaneSection>

      <PaneSection title={translate('ac.group.access')}>
        <PaneGroup>
          <PageRow
            page="access"
            icon="shield"
            value={translate(`ac.os.short.${agent.os_access ?? detail?.os_access ?? 'off'}`)}
          />
          <PageRow page="mail" icon="mail" value={mailboxes.join(', ') || translate('ac.noMailbox')} />
          <KeysRow agent={agent} />
        </PaneGroup>
      </PaneSection>

      <PaneSection title={translate('ac.group.personal')}>
        <PaneGroup>
          <PageRow page="look" icon="smile" value={translate(KIND_NAMES[agentLookOf(agent).kind])} />
          <PageRow
            page="voice"
            icon="waveform"
            value={voice ? voiceLabel(voice) : translate('ac.voiceDefault')}
          />
          <PageRow page="memory" icon="memory" />
          <PageRow page="activity" icon="history" value={active} />
        </PaneGroup>
      </PaneSection>

      <button type="button" className="ap-delete" onClick={() => setDeleting(true)}>
        <Icon name="trash" size={14} />
        {translate('ac.deleteMenu', { name })}
      </button>
      {deleting && <DeleteAgentDialog agent={agent} onClose={() => setDeleting(false)} />}
    </OverviewSheet>
  );
}

/**
 * Choosing between two components, rather than branching inside one, keeps the hooks of the
 * regular page from running for the guide agent.
 */
export const OverviewPage = ({ agent }: { agent: Agent }) =>
  isGuideAgent(agent) ? <GuideOverviewPage agent={agent} /> : <AgentOverviewPage agent={agent} />;
