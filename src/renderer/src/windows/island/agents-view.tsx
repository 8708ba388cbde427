/*
 * Builds the island's view of the agents: a compact form, and a panel with a row for each of the
 * first agents, a count of the rest and a button below. All of it is derived from the state and
 * the context, and presses leave as actions through `act`. `AgentRow` decides from an agent's mood
 * which controls it gets, and `lineOf` which text.
 */
import type { IslandAgent } from '@shared/bolm-bridge';
import type { IslandState } from '@shared/ipc/kinds/island';
import { cx } from 'bolm-ui/cx';
import { agentsCompact, jumpOf } from './compact';
import { IslandButton, IslandCat, IslandIconButton, IslandKey, IslandPulse } from './pieces';
import { islandElapsed } from './times';
import { type IslandView, keyCap, nameOf, type ViewContext } from './view';

const MOST_ROWS = 3;

export function agentsView(state: IslandState, context: ViewContext): IslandView {
  const { t, act, open } = context;
  const { agents, looks, settings } = state;
  // Takes the agents in the order of the state, without sorting, so one that waits for an answer
  // can end up in `rest`. The pulse in the panel's head therefore checks the full list and not
  // only these rows.
  const rows = agents.slice(0, MOST_ROWS);
  const rest = agents.slice(MOST_ROWS);
  const label = agents.length === 1 ? t('island.active1') : t('island.activeN', { n: agents.length });
  // The panel's height is calculated and not measured, so it must match the styles of the rows and
  // the foot: one row gives 12 + 48 + 41 = 101, and three give 197. Further agents add nothing,
  // because they are only counted in the foot.
  return {
    label,
    open,
    compact: agentsCompact(state),
    panel: {
      h: 12 + 48 * rows.length + 41,
      w: 460,
      lead: (
        <>
          <IslandPulse tone={agents.some(({ mood }) => mood === 'waiting') ? 'wait' : 'live'} />
          {label}
        </>
      ),
      trail: settings.mode !== 'off' && (
        <>
          <IslandKey>{keyCap(state)}</IslandKey>
          {t('island.speak')}
        </>
      ),
      body: (
        <>
          <div className="isl-rows">
            {rows.map((agent) => (
              <AgentRow key={agent.id} agent={agent} state={state} context={context} />
            ))}
          </div>
          <div className="isl-foot ruled">
            {rest.length > 0 && (
              <span className="isl-rest">
                {rest.slice(0, 2).map(({ id }) => (
                  <IslandCat key={id} id={id} look={looks[id]} size={18} calm />
                ))}
                {t('island.more', { n: rest.length })}
              </span>
            )}
            <IslandButton onPress={() => act({ type: 'open-bolm' })}>{t('island.allInBolm')}</IslandButton>
          </div>
        </>
      ),
    },
  };
}

interface RowProps {
  agent: IslandAgent;
  state: IslandState;
  context: ViewContext;
}

function AgentRow({ agent, state, context }: RowProps) {
  const { id, mood, startedAt } = agent;
  const { t, act, now, lang } = context;
  const name = nameOf(state, context, id, agent.name);
  const waits = mood === 'waiting';
  // An agent that waits or is done has nothing to stop, so an empty element takes the button's
  // place beside the time. If it has no start time either, both are left out. Other agents keep
  // the stop button even without a start time.
  const over = waits || mood === 'done';
  return (
    <div className="isl-row">
      <IslandCat
        id={id}
        look={state.looks[id]}
        size={26}
        mood={mood}
        calm={state.reduce}
        jump={jumpOf(agent)}
        deed={agent.line}
      />
      <div className="isl-lines">
        <b>{name}</b>
        <span className={cx(waits && 'waits')}>{lineOf(agent, context)}</span>
      </div>
      {!(over && startedAt === null) && (
        <>
          <time aria-live="off">{startedAt !== null && islandElapsed(now - startedAt, lang)}</time>
          {over ? (
            <span className="isl-no-stop" />
          ) : (
            <IslandIconButton
              icon="stop"
              tone="stop"
              label={t('island.stopName', { name })}
              onPress={() => act({ type: 'stop', agentId: id })}
            />
          )}
        </>
      )}
      <IslandButton
        variant={waits ? 'primary' : 'soft'}
        onPress={() => act({ type: 'open-agent', agentId: id })}
      >
        {t(waits ? 'island.answer' : 'island.view')}
      </IslandButton>
    </div>
  );
}

/**
 * A finished or failed agent gets a fixed text, so that its last step doesn't look as if it were
 * still going on. For other moods, an empty line falls back to the mood's text.
 */
function lineOf({ mood, line }: IslandAgent, { t }: ViewContext): string {
  if (mood === 'done' || mood === 'error') return t(`island.${mood}`);
  return line || t(`island.${mood}`);
}
