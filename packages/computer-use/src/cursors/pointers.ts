import type { CursorAction } from '@shared/ipc/kinds/cursors';
import type { Point } from 'electron';

export interface Pointer {
  agentId: string;
  name: string;
  /** In screen coordinates. */
  at: Point;
  action: CursorAction;
  /** Unique for each step, even if the agent's pointer was removed in between. */
  seq: number;
}

let steps = 0;

/** Returns the pointers after an agent's step. Without a position, an agent that has no pointer yet gets none. */
export function stepped(
  pointers: readonly Pointer[],
  agent: { id: string; name: string },
  action: CursorAction,
  at: Point | null,
): readonly Pointer[] {
  const last = pointers.find(({ agentId }) => agentId === agent.id);
  const place = at ?? last?.at;
  if (!place) return pointers;
  steps += 1;
  const next = { agentId: agent.id, name: agent.name, at: place, action, seq: steps };
  return last ? pointers.map((each) => (each === last ? next : each)) : [...pointers, next];
}
