/*
 * Turns the control state into an island view with a label, an open flag, a closed form and a
 * panel. The first agent gets a full row with its progress, and the ones after it get small rows.
 * Nothing here keeps state: the rows read the same `state` and `context` as the view, and a press
 * only sends an action through `act`. What is drawn changes when the next state arrives, and
 * whether the panel is open depends on `mode` alone, not on the pointer.
 */
import type { CapsuleRow } from '@shared/capsule/payload';
import type { IslandControl, IslandState } from '@shared/ipc/kinds/island';
import { stepLine } from '../step-line';
import { agentCompact } from './compact';
import { IslandButton, IslandCat, IslandIconButton, IslandKey, IslandPulse } from './pieces';
import { islandElapsed } from './times';
import { deviceWord, type IslandView, nameOf, type ViewContext } from './view';

/**
 * Limits the rows below the first one. With five agents the panel shows three, while the label
 * still counts all five.
 */
const MOST_QUEUED = 2;

/**
 * Needs at least one agent, because the first one supplies the name, the closed form and the large
 * row. The panel's height is added up from its parts and must change with them: three agents with
 * progress give 100 + 40 * 2 + 12 = 192.
 */
export function controlView(state: IslandState, control: IslandControl, context: ViewContext): IslandView {
  const { t, act } = context;
  const { agents, canHideHints, mode } = control;
  // The application process sends at least one agent.
  const first = agents[0]!;
  // Keeps the given order and takes indexes 1 and 2 at most. A single agent leaves this empty,
  // which adds no height.
  const queue = agents.slice(1, 1 + MOST_QUEUED);
  const device = deviceWord(state, context);
  const name = nameOf(state, context, first.id, first.name);
  // An empty label leaves out the whole hint about stopping everything, not just the key.
  const { stopLabel } = state.settings;
  return {
    label:
      agents.length > 1
        ? t('island.controlsMany', { n: agents.length, device })
        : t('island.controlsApp', { name, device }),
    open: mode === 'expanded',
    compact: agentCompact(state, first.id, moodOf(first)),
    panel: {
      h: 100 + 40 * queue.length + (first.progress ? 12 : 0),
      w: 460,
      lead: (
        <>
          <IslandPulse tone="live" />
          {t('island.controls', { device })}
        </>
      ),
      body: (
        <>
          <FirstRow agent={first} name={name} state={state} context={context} />
          {typeof first.progress?.value === 'number' && (
            <div className="isl-progress" aria-hidden="true">
              <i style={{ width: `${Math.round(first.progress.value * 100)}%` }} />
            </div>
          )}
          {queue.map((agent) => (
            <QueuedRow key={agent.id} agent={agent} state={state} context={context} />
          ))}
          <div className="isl-foot">
            {stopLabel && (
              <span className="isl-rest">
                <IslandKey>{stopLabel}</IslandKey>
                {t('island.stopAll')}
              </span>
            )}
            <span className="isl-end">
              {canHideHints && (
                <IslandIconButton
                  icon="eyeOff"
                  label={t('island.hideHints')}
                  onPress={() => act({ type: 'hide-hints' })}
                />
              )}
              <IslandIconButton
                icon="minimize"
                label={t('island.minimize')}
                onPress={() => act({ type: 'mode', mode: 'minimized' })}
              />
            </span>
          </div>
        </>
      ),
    },
  };
}

/**
 * An agent that is only `stopping` still counts as working. It turns idle once it is stopped or
 * ending.
 */
const moodOf = ({ stopped, ending }: CapsuleRow) => (stopped || ending ? 'idle' : 'working');

interface RowProps {
  agent: CapsuleRow;
  state: IslandState;
  context: ViewContext;
}

/**
 * A failed stop takes the place of the progress label, and that label takes the place of the step.
 * When the agent is stopped or ending, an empty span stands where the button was. The step count
 * goes to the mascot as its deed, so each new step makes it move unless motion is reduced.
 */
function FirstRow({ agent, name, state, context }: RowProps & { name: string }) {
  const { t, act, lang } = context;
  const { id, progress, step, stopping, stopError } = agent;
  // During another attempt the button reads "stop" again and is disabled by `busy`. It offers a
  // retry only once that attempt is over and the error is still set.
  const failed = stopError && !stopping;
  return (
    <div className="isl-row">
      <IslandCat
        id={id}
        look={state.looks[id]}
        size={30}
        mood={moodOf(agent)}
        calm={state.reduce}
        deed={String(agent.steps)}
      />
      <div className="isl-lines">
        <b>{name}</b>
        <span>
          {stopError ? t('island.stopFailed') : progress?.label || stepLine(step, lang, state.platform)}
        </span>
      </div>
      <time aria-live="off">{metaOf(agent, context)}</time>
      {agent.stopped || agent.ending ? (
        <span className="isl-no-button" />
      ) : (
        <IslandButton
          variant="danger"
          icon="stop"
          busy={stopping}
          label={t('island.stopName', { name })}
          onPress={() => act({ type: 'stop', agentId: id })}
        >
          {t(failed ? 'island.retry' : 'island.stop')}
        </IslandButton>
      )}
    </div>
  );
}

/**
 * The order of the checks matters, since several flags can be set at once: an agent that is both
 * stopped and stopping reads as stopped. A running agent shows at least step 1, even before its
 * first step is counted.
 */
function metaOf(agent: CapsuleRow, { t, now, lang }: ViewContext): string {
  if (agent.stopped) return t('island.stopped');
  if (agent.stopping) return t('island.stopping');
  if (agent.ending) return t('island.ended');
  return t('island.meta', {
    n: Math.max(1, agent.steps),
    time: islandElapsed(now - agent.startedAt, lang),
  });
}

/**
 * The small form has no time, progress or error text. Its mascot is calm whatever the motion
 * setting is, so only the first row moves.
 */
function QueuedRow({ agent, state, context }: RowProps) {
  const { t, act, lang } = context;
  const { id, stopped, step } = agent;
  const name = nameOf(state, context, id, agent.name);
  return (
    <div className="isl-row queued">
      <IslandCat id={id} look={state.looks[id]} size={20} mood={stopped ? 'idle' : 'working'} calm />
      <div className="isl-lines">
        <span>
          <b>{name}</b> · {stepLine(step, lang, state.platform)}
        </span>
      </div>
      {!stopped && (
        <IslandIconButton
          icon="stop"
          tone="stop"
          label={t('island.stopName', { name })}
          onPress={() => act({ type: 'stop', agentId: id })}
        />
      )}
    </div>
  );
}
