/*
 * Reduces an agent's run state to one of four pill states, or to none, and shows it as a button
 * with a tooltip. The chosen state is then the key for both the tooltip text and the menu entries.
 * If no entry applies, the pill stays visible but opens no menu.
 */
import { Menu, MenuItem } from 'bolm-ui/menu';
import { Tooltip } from 'bolm-ui/tooltip';
import type { ReactNode } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useAgentDoing } from '@/runs/use-agent-activity-line';
import { toggleAgentActive } from '@/store/agents/agents';
import { openRunPanel } from '@/store/agents/runs';
import { stopAgent } from '@/ui/stop-agent';
import { toastFailure } from '@/ui/use-request';
import { useCol } from '../column/column-context';
import { capitalised, lastRunFailureText, stateWord } from './agent-words';
import { useAgentChat } from './use-agent-chat';
import { type AgentRunState, useAgentRunState } from './use-agent-run-state';

/**
 * The titles and `items` below are both indexed by this type, so a new state needs an entry in
 * each.
 */
type PillState = 'paused' | 'working' | 'waiting' | 'error';

/**
 * The order of the checks is the priority. Being inactive beats everything, and waiting is tested
 * before `busy`, so an agent that waits during a run reads as 'waiting'. An error shows only once
 * the agent isn't busy: `st` 'error' with `busy` true gives 'working'.
 */
function pillState(agent: Agent, { busy, st }: AgentRunState): PillState | null {
  if (!agent.is_active) return 'paused';
  if (st === 'waiting') return 'waiting';
  if (busy) return 'working';
  return st === 'error' ? 'error' : null;
}

/** Shows the agent's state, with a menu of matching actions. Renders nothing for an idle agent. */
export function AgentStatusPill({ agent }: { agent: Agent }) {
  const run = useAgentRunState(agent);
  const activity = useAgentDoing(agent);
  const { go } = useCol();
  const chat = useAgentChat(agent);
  const state = pillState(agent, run);
  // This return has to stay below the hooks, because React needs the same hooks to run on every
  // render.
  if (!state) return null;

  const label = state === 'paused' ? translate('ac.paused') : stateWord(state);
  const doing = activity && capitalised(activity);
  // The entries are functions so that only the text for the current state is computed. While
  // working, a requested stop takes precedence over the activity line.
  const title = {
    paused: () => translate('ac.pill.paused'),
    working: () => (run.stopped ? translate('stop.stopped') : doing || label),
    waiting: () => doing || translate('ac.waitingYou'),
    error: () => lastRunFailureText(agent),
  }[state]();

  // A constant keeps its narrowed type inside the `onSelect` closure, so `openRunPanel` gets a
  // defined id.
  const runId = run.run?.runId;
  const items: Record<PillState, ReactNode[]> = {
    paused: [
      <MenuItem
        key="on"
        icon="play"
        onSelect={() =>
          void toggleAgentActive(agent.id, true).catch((failure) =>
            toastFailure('agents.toggleFailed', failure),
          )
        }
      >
        {translate('ac.resume')}
      </MenuItem>,
    ],
    working: [
      runId && (
        <MenuItem key="run" icon="history" onSelect={() => openRunPanel(runId)}>
          {translate('ac.openRun')}
        </MenuItem>
      ),
      !run.stopped && (
        <MenuItem key="stop" icon="stop" onSelect={() => void stopAgent(agent.id)}>
          {translate('ac.stopRun')}
        </MenuItem>
      ),
    ].filter(Boolean),
    waiting: [
      <MenuItem key="chat" icon="thread" onSelect={chat.write}>
        {translate('ac.toChat')}
      </MenuItem>,
    ],
    error: [
      <MenuItem key="log" icon="history" onSelect={() => go('activity')}>
        {translate('ac.pill.toLog')}
      </MenuItem>,
    ],
  };
  // The working list can be empty, if a stop was requested and no run id is known.
  // `filter(Boolean)` matters for this count: [undefined, false] would otherwise have length 2 and
  // open an empty menu.
  const empty = items[state].length === 0;
  // `aria-disabled` leaves the button focusable, unlike `disabled`, so the tooltip can still be
  // reached when there is no menu.
  const pill = (
    <button
      type="button"
      className="ap-pill"
      data-state={state}
      // Some titles begin with the label already.
      aria-label={title.startsWith(label) ? title : `${label}: ${title}`}
      aria-disabled={empty || undefined}
    >
      <i />
      {label}
    </button>
  );
  return (
    <Tooltip label={title} side="bottom">
      {empty ? (
        pill
      ) : (
        <Menu align="end" trigger={pill}>
          {items[state]}
        </Menu>
      )}
    </Tooltip>
  );
}
