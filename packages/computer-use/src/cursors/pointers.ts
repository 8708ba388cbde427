import type { CursorAction } from '@shared/ipc/kinds/cursors';
import type { Point } from 'electron';

export interface Pointer {
  agentId: string;
  name: string;
  /** On the screen. */
  at: Point;
  action: CursorAction;
  /** Never the same again, not even for a pointer that left and comes back. */
  seq: number;
}

let steps = 0;

/** The pointers after an agent's step; the same ones when it acts without a place and has none yet. */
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
