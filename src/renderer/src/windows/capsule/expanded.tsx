/*
 * Lays out the expanded capsule. A single agent gets one large row that also carries the capsule's
 * buttons, while several agents get a summary with an optional list below. The summary and the
 * list both derive from the same payload and `statusOf`, but the faces and the list use the fixed
 * `cameAt` order, whereas the summary's text follows the payload's own order. Buttons only call
 * the bridge, so the list opens or closes when the next state arrives.
 */
import { ISLAND } from '@shared/capsule/shape';
import { AvatarStack } from 'bolm-ui/avatar';
import { overlayText } from '../i18n-overlay';
import { Row } from './agent-row';
import { Action, Stop } from './controls';
import { Mascot } from './mascot';
import type { View } from './view';

/**
 * The summary shows the two agents that came first, so five agents still give two faces.
 */
const MOST_FACES = 2;

/** Returns the agents in a fixed order. Otherwise, another agent's stop button could move under the pointer. */
const inOrder = ({ state }: View) => state.agents.toSorted((a, b) => a.cameAt - b.cameAt);

/** Shows the only agent's row, or a summary of several agents above their list. */
export function Expanded({ view }: { view: View }) {
  const { agents, listOpen } = view.state;
  const [first] = agents;
  // The key makes React mount a new row when a different agent becomes the only one, instead of
  // carrying over the timer and mascot state of the previous one.
  if (first && agents.length === 1)
    return <Row key={first.id} row={first} view={view} only actions={<Actions view={view} />} />;
  return (
    <>
      <Head view={view} />
      {listOpen && (
        <div className="ov-list" data-more={agents.length > ISLAND.maxRows || undefined}>
          {inOrder(view).map((row) => (
            <Row key={row.id} row={row} view={view} />
          ))}
        </div>
      )}
    </>
  );
}

/**
 * Summarizes several agents in one row, with a stop button that acts on all working ones.
 */
function Head({ view }: { view: View }) {
  const { state, lang, bridge, statusOf } = view;
  const { agents, listOpen } = state;
  const working = agents.filter((row) => !row.voice && statusOf(row).live);
  // If no agent is working, the first one in the payload is shown, such as a finished one or a
  // voice row. The assertion holds because the page never passes on a payload without agents.
  const latest = working[0] ?? agents[0]!;
  const { line, tone } = statusOf(latest);
  // Joins the names in the manner of the language, such as “Nora and Tom”, for the label of the
  // shared stop button.
  const names = new Intl.ListFormat(lang).format(working.map(({ name }) => name));
  // Agents that are already stopping are still live, so they stay in `working` and keep the button
  // visible. Once all of them are stopping, it is disabled.
  const toStop = working.filter(({ stopping }) => !stopping);
  return (
    <div className="ov-row ov-head" data-only data-tone={tone}>
      <AvatarStack className="ov-faces">
        {inOrder(view)
          .slice(0, MOST_FACES)
          .map((row) => (
            <Mascot key={row.id} row={row} pose={statusOf(row).pose} size={24} />
          ))}
      </AvatarStack>
      <div className="ov-words">
        <div className="ov-name">
          <b>
            {working.length > 1 ? overlayText(lang, 'overlay.many', { count: working.length }) : latest.name}
          </b>
        </div>
        <div className="ov-line">
          {working.length > 1 && <span className="ov-who">{latest.name}</span>} {line}
        </div>
      </div>
      <Actions view={view} />
      <Action
        icon={listOpen ? 'chevronUp' : 'chevronDown'}
        label={overlayText(lang, listOpen ? 'overlay.showLess' : 'overlay.showAll')}
        onClick={() => bridge.setList(!listOpen)}
      />
      {working.length > 0 && (
        <Stop
          label={overlayText(lang, 'overlay.stop', { name: names })}
          disabled={toStop.length === 0}
          onClick={() => {
            for (const { id } of toStop) bridge.stop(id);
          }}
        />
      )}
    </div>
  );
}

/** The capsule's own buttons. They appear on top of the text, so that nothing moves when the pointer arrives. */
function Actions({ view: { state, lang, bridge } }: { view: View }) {
  // `hideHints` and `home` are handed over detached from the bridge object, so they must work
  // without `this`.
  return (
    <span className="ov-actions">
      {state.canHideHints && (
        <Action icon="eyeOff" label={overlayText(lang, 'overlay.hideHints')} onClick={bridge.hideHints} />
      )}
      {state.canHome && (
        <Action icon="home" label={overlayText(lang, 'overlay.home')} onClick={bridge.home} />
      )}
      <Action
        icon="minimize"
        label={overlayText(lang, 'overlay.minimize')}
        onClick={() => bridge.setMode('minimized')}
      />
    </span>
  );
}
