import type { IslandState } from '@shared/ipc/kinds/island';
import { agentsView } from './agents-view';
import { approvalView } from './approval-view';
import { controlView } from './control-view';
import { noteView } from './note-view';
import { restView } from './rest-view';
import { talkView } from './talk-view';
import type { IslandView, ViewContext } from './view';

/** Returns the view for the state's `kind`. If the data for it is missing, returns the view of an idle island. */
export function buildIslandView(state: IslandState, context: ViewContext): IslandView {
  const { kind, approval, talk, control, note } = state;
  if (kind === 'approval' && approval) return approvalView(state, approval, context);
  if (kind === 'talk' && talk) return talkView(state, talk, context);
  if (kind === 'control' && control) return controlView(state, control, context);
  if (kind === 'note' && note) return noteView(state, note, context);
  if (kind === 'agents') return agentsView(state, context);
  return restView(state, context);
}
