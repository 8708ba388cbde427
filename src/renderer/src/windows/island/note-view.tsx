/*
 * Builds the view for a note, either about an agent that waits for an answer or about one that is
 * done. The view is open regardless of pointer and clicks, and its button sends the same
 * `note-open` action as a click on the shape.
 */
import type { IslandPageNote, IslandState } from '@shared/ipc/kinds/island';
import { agentsCompact } from './compact';
import { IslandButton, IslandCat, IslandPulse } from './pieces';
import { type IslandView, nameOf, type ViewContext } from './view';

export function noteView(state: IslandState, note: IslandPageNote, context: ViewContext): IslandView {
  const { t, act } = context;
  const { id, agentId, text } = note;
  const waits = note.kind === 'wait';
  // The same name goes into the label, the lead and the row.
  const name = nameOf(state, context, agentId, note.name);
  const label = t(waits ? 'island.noteWait' : 'island.noteDone', { name });
  // With reduced motion a finished agent's mascot is idle, because the `done` mood would lead to
  // the success pose. The note's id is passed as `jump`, so a second note about the same agent
  // makes the mascot jump again.
  const rest = state.reduce ? 'idle' : 'done';
  return {
    label,
    open: true,
    compact: agentsCompact(state),
    panel: {
      h: 58,
      w: 400,
      lead: (
        <>
          {waits && <IslandPulse tone="wait" />}
          {name}
        </>
      ),
      trail: t('island.now'),
      body: (
        <div className="isl-main">
          <IslandCat
            id={agentId}
            look={state.looks[agentId]}
            size={30}
            mood={waits ? 'waiting' : rest}
            calm={state.reduce}
            jump={id}
          />
          <div className="isl-lines">
            <b>{label}</b>
            <span>{text}</span>
          </div>
          <IslandButton variant={waits ? 'primary' : 'soft'} onPress={() => act({ type: 'note-open', id })}>
            {t(waits ? 'island.answer' : 'island.view')}
          </IslandButton>
        </div>
      ),
    },
  };
}
